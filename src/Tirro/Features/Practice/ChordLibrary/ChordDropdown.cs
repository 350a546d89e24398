/*
 * Builds the closed field and the hidden list beneath it as one object tree in the constructor,
 * then refills both on each call of LoadDropDownOptions. The chords are kept here in the same
 * order as the printed names in the dropdown, so that an index from the dropdown can be turned
 * back into a chord for onChosen. Loading selects index 0 without raising the event, so refreshing
 * the field isn't taken for a choice.
 */
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The field with the chosen chord of the library, below which a list of chords opens.</summary>
public sealed class ChordDropdown
{
    private const float RowHeight = 44;
    private const float Padding = 6;

    /// <summary>The maximum height. Half of a row at the end shows that the list scrolls.</summary>
    private const float MaxHeight = 6.5f * RowHeight + 2 * Padding;

    private readonly TextLabel _typeLabel = Rows.Value();
    private readonly RectNode _listRect;
    private readonly Dropdown _dropdown;
    private readonly Group _group = new();
    private IReadOnlyList<string> _chords = [];

    public ChordDropdown(RectNode rect, Action<string> onChosen)
    {
        // Stretches over the width of the field and hangs from its lower edge by the top pivot, so
        // a larger SizeDelta.Y lets the list grow downwards only.
        _listRect = new()
        {
            AnchorMin = Vector2.Zero, AnchorMax = new(1, 0), Pivot = new(0.5f, 1), Position = new(0, -6),
        };
        var rows = Anchored.Top(0);
        SceneObject content = new("Rows")
        {
            rows, new VerticalGroup { ForceExpand = (true, false) }, new SizeToContent { Vertical = Fit.Preferred },
        };
        SceneObject list = new("List", active: false)
        {
            _listRect, new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("3") },
            new SceneObject("Window")
            {
                RectNode.Fill(Padding), new Mask { Radius = 14 }, new ScrollView { Content = rows }, content,
            },
        };
        var caption = Parts.Label("", "Title 1", vertical: VerticalAlignment.Middle);
        _dropdown = new() { Caption = caption, List = list, RowParent = content, RowTemplate = BuildRow };
        // Reads _chords when the event comes, so the index is looked up in the list loaded last.
        _dropdown.Changed.AddListener(index => onChosen(_chords[index]));
        Object = new("Chords")
        {
            rect, new RoundedImage { Radius = 16, Shadow = Theme.Elevation("1") }, _group, _dropdown,
            new FocusRing { Radius = 16 }, new HoverShade { Radius = 16 },
            new SceneObject("Caption") { Anchored.Inside(16, 0, 170, 0), caption },
            new SceneObject("Type") { Anchored.Inside(120, 0, 46, 0), _typeLabel },
            Parts.Icon("chevron-down", Anchored.Right(15, 20, 20), "text-secondary"), list,
        };
    }

    public SceneObject Object { get; }

    /// <summary>Lists the chords, with the chosen one first.</summary>
    public void LoadDropDownOptions(IReadOnlyList<string> chords, string selected)
    {
        var hasChosen = chords.Contains(selected);
        // With C, F and G of which G is selected, the order becomes G, C, F. If the selected chord
        // isn't among them, the order stays as it was given.
        _chords = hasChosen ? [selected, .. chords.Where(chord => chord != selected)] : chords;
        _dropdown.Options = [.. _chords.Select(ChordNames.GetPrintedName)];
        _dropdown.SetWithoutEvent(0);
        _typeLabel.Text = hasChosen ? ChordNames.GetSpokenType(selected) : chords.Count == 0 ? "None yet" : "";
        _group.Interactable = chords.Count > 0;
        _group.Alpha = chords.Count > 0 ? 1 : 0.5f;
        // Two chords need 2 * 44 + 12 = 100. Seven would need 320, which is above the maximum of
        // 298, so from there on the list scrolls.
        _listRect.SizeDelta = new(0, Math.Min(MaxHeight, chords.Count * RowHeight + 2 * Padding));
    }

    private static SceneObject BuildRow()
    {
        RoundedImage background = new() { Radius = 14, Colour = Colour.Clear };
        var checkMark = Parts.Icon("check", Anchored.Right(14, 20, 20), "action-primary");
        var label = Parts.Label("", "Title 2", vertical: VerticalAlignment.Middle);
        return new("Row")
        {
            new LayoutElement { Preferred = new(-1, RowHeight) }, background, checkMark,
            new SceneObject("Label") { Anchored.Inside(12, 0, 40, 0), label },
            new DropdownRow
            {
                Label = label, Mark = checkMark,
                StateChanged =
                {
                    state => background.Colour = state == ControlState.Normal ? Colour.Clear : Theme.Colour("blue/50"),
                },
            },
        };
    }
}
