/*
 * Builds a page on which one drop-down and three check boxes all report to a single label. Build
 * creates that label first and hands it to each control, whose change callback overwrites the
 * text, so it shows the latest event alone. The helpers return fresh parts on each call, because a
 * callback captures the very look, border or caption it has to change.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Selections of one or several options: a drop-down list, and marks that appear and disappear.</summary>
public static class ChoicesScene
{
    /// <summary>
    /// Dropdown gets this array as its options and Changed uses the reported index to read it
    /// again, so the two agree: index 1 gives "Low G, then."
    /// </summary>
    private static readonly string[] Strings = ["Standard", "Low G", "Baritone", "One step down", "Half a step down"];

    public static SceneObject Build()
    {
        var told = Words("Choose something.");
        return new SceneObject("Choices")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            new SceneObject("Told") { At(20, 24, 372, 24), told }, Tunings(told),
            Check("Left-handed", 160, told), Check("Show fingers", 212, told),
            Check("Not today", 264, told, usable: false),
        };
    }

    private static SceneObject Tunings(TextLabel told)
    {
        var caption = Words();
        // The list starts inactive. Its anchors span the bottom edge of the box and its pivot is
        // at its own top, so it hangs 6 units below and grows downwards with its rows.
        SceneObject list = new("List", active: false)
        {
            new RectNode { AnchorMin = new(0, 0), AnchorMax = new(1, 0), Pivot = new(0.5f, 1), Position = new(0, -6) },
            new RoundedImage { Radius = 16, Shadow = Theme.Elevation("3") },
            new VerticalGroup { Padding = new(6), ForceExpand = (true, false) },
            new SizeToContent { Vertical = Fit.Preferred },
        };
        return new("Tunings")
        {
            At(20, 84, 372, 48), Frame(16), new SceneObject("Caption") { RectNode.Fill(14), caption },
            new Dropdown
            {
                Options = Strings, Caption = caption, List = list, RowTemplate = Row,
                Changed = { i => told.Text = $"{Strings[i]}, then." },
            },
            Icon("chevron-down", 336, 14, 20, "text-secondary"), list,
        };
    }

    /// <summary>
    /// Passed to the drop-down as a method, so each row gets its own background, mark and label;
    /// shared ones would change in all rows together.
    /// </summary>
    private static SceneObject Row()
    {
        RoundedImage look = new() { Radius = 10, Colour = Colour.Clear };
        var mark = Tick(new() { Anchor = new(1, 0.5f), Position = new(-20, 0), SizeDelta = new(20) });
        var label = Words();
        return new("Row")
        {
            new LayoutElement { Preferred = new(-1, 44) }, look, mark,
            new SceneObject("Label") { RectNode.Fill(10), label },
            new DropdownRow
            {
                Label = label, Mark = mark,
                StateChanged = { s => look.Colour = s == ControlState.Normal ? Colour.Clear : Theme.Colour("blue/50") },
            },
        };
    }

    /// <summary>
    /// An unusable box is both dimmed to 0.4 and closed to input through its Group. The border
    /// thickens to 3 while focused and otherwise returns to 1.5, the width Frame starts with, so
    /// keep those two equal.
    /// </summary>
    private static SceneObject Check(string name, float y, TextLabel told, bool usable = true)
    {
        var mark = Tick(RectNode.Fill(4));
        var box = Frame(8);
        return new(name)
        {
            At(20, y, 372, 44), new Touchable(), new Group { Interactable = usable, Alpha = usable ? 1 : 0.4f },
            new Toggle
            {
                Mark = mark, Changed = { on => told.Text = $"{name}: {(on ? "yes" : "no")}." },
                StateChanged = { s => box.Border = s == ControlState.Focused ? 3 : 1.5f },
            },
            new SceneObject("Box") { At(2, 8, 28, 28), box, mark }, Text(name, "Body 1", 44, 12),
        };
    }

    private static RoundedImage Frame(float radius) =>
        new() { Radius = radius, Border = 1.5f, BorderColour = Theme.Colour("border-default") };

    private static SceneObject Tick(RectNode place) =>
        new("Tick") { place, new Icon { Shape = Theme.Icon("check"), Colour = Theme.Colour("accent1") } };

    private static TextLabel Words(string text = "") => new()
    {
        Text = text, Style = Theme.Text("Body 1"), Colour = Theme.Colour("text-primary"),
        VerticalAlign = VerticalAlignment.Middle,
    };
}
