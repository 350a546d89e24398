/*
 * Builds a time picker from two wheels, one for hours and one for minutes, above a label that
 * shows the chosen time. Wheel returns both the object for the tree and its picker, so that Build
 * can fill in values and positions afterwards. Each picker makes its rows through Row and reports
 * a choice to Tell, which writes the label from both halves.
 */
using Orvo.UI.Visual;
using static Tirro.UI.Parts;

namespace Gallery;

/// <summary>Wheel pickers for a time, which can be scrolled, clicked and used by the keys. Hours at night are
/// disabled.</summary>
public static class PickerScene
{
    private const float RowHeight = 44;

    public static SceneObject Build()
    {
        // Both callbacks capture these. They start at "00", so the label can show a whole time
        // after only one wheel has reported.
        var (hour, minute) = ("00", "00");
        var told = Label("", "Title 1", align: HorizontalAlignment.Center);
        var (hours, hourPicker) = Wheel(86, value => Tell(ref hour, value));
        var (minutes, minutePicker) = Wheel(206, value => Tell(ref minute, value));
        // The values come first, because the scroll positions and the items used below refer to
        // them.
        hourPicker.Values = Numbers(24, 1);
        minutePicker.Values = Numbers(12, 5);
        hourPicker.ScrollList.ScrollPosition = 17;
        minutePicker.ScrollList.ScrollPosition = 6;
        // The first six items are the hours 00 to 05.
        foreach (var night in hourPicker.ValueItems.Take(6))
            night.Enabled = false;
        // The strip behind the chosen row starts at 200 + 2 * 44 = 288, the third of the five rows
        // in view.
        return new("Picker")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(),
            PageFrame.TitleBar("When do you practise?"),
            new SceneObject("Chosen")
            {
                Anchored.TopLeft(66, 200 + 2 * RowHeight, 280, RowHeight),
                new RoundedImage { Radius = 14, Colour = Theme.Colour("surface-sunken") },
            },
            hours, minutes, new SceneObject("Told") { Anchored.TopLeft(20, 470, 372, 40), told },
        };

        // The ref lets one method change either half. A null value becomes empty, so the label
        // could read ":30".
        void Tell(ref string part, string? value)
        {
            part = value ?? "";
            told.Text = $"{hour}:{minute}";
        }
    }

    /// <summary>
    /// A count of 12 and a step of 5 give "00", "05" and so on to "55".
    /// </summary>
    private static IEnumerable<string> Numbers(int count, int step) =>
        Enumerable.Range(0, count).Select(i => $"{i * step:00}");

    /// <summary>Builds a picker. The list is as high as the middle row, and the frame shows two more on each
    /// side.</summary>
    private static (SceneObject, ValuePicker) Wheel(float x, Action<string?> selected)
    {
        ScrollList list = new() { IsScrolling = true };
        ValuePicker picker = new()
        {
            ItemTemplate = Row, ItemHeight = RowHeight, ScrollList = list, OnSelected = { selected },
        };
        // The frame is 5 * 44 = 220 high while the list in its middle is 44, and the mask fades
        // the rows towards the top and bottom.
        SceneObject wheel = new("Wheel")
        {
            Anchored.TopLeft(x, 200, 120, 5 * RowHeight), picker, new FocusRing { Radius = 14 },
            new SceneObject("Rows")
            {
                RectNode.Fill(), new Mask { Softness = new(0, 60) },
                new SceneObject("List") { Anchored.Middle(120, RowHeight), list },
            },
        };
        return (wheel, picker);
    }

    /// <summary>
    /// Used as the item template, so each call has to make a new label and row.
    /// </summary>
    private static SceneObject Row()
    {
        var label = Label("", "Heading 2", align: HorizontalAlignment.Center, vertical: VerticalAlignment.Middle);
        ValuePickerScrollListItem row = new()
        {
            LabelText = label, NormalColor = Theme.Colour("text-secondary").WithAlpha(0.5f),
            SelectedColor = Theme.Colour("text-primary"), DisabledColor = Theme.Colour("accent1"),
        };
        // The button passes clicks on to the row item and takes them from the pointer only.
        return new("Row")
        {
            new LayoutElement { Flexible = new(1, -1) }, new Touchable(), row,
            new Button { IsPointerOnly = true, Clicked = { row.OnClick } },
            new SceneObject("Label") { label },
        };
    }
}
