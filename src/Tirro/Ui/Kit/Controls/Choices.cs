/*
 * Builds a list of options from which one can be chosen. Card turns each title into a row with
 * BuildRow, stacks the rows in a column and adds a MultiToggle that starts at the selected index
 * and reports a new choice to the caller. Each row has its own Toggle, which gets the filled mark
 * of that row.
 */
using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>A card with options below each other, of which one is selected. It has a <see
/// cref="MultiToggle"/>.</summary>
internal static class Choices
{
    private const float RowHeight = 43;
    private const float MarkSize = 24;

    public static SceneObject Card(string name, IReadOnlyList<string> titles, int selected, Action<int> changed)
    {
        // The rows keep the order of the titles, which is what the selected index refers to.
        var card = Cards.Column(name, 0, titles.Select(BuildRow));
        card.Get<VerticalGroup>()?.Padding = new(Cards.Padding, 4);
        return card.With(new MultiToggle { SelectedIndex = selected, OnSelected = { changed } });
    }

    private static SceneObject BuildRow(string title)
    {
        // Starts inactive. It has the same place as the ring but is added after it, so it covers
        // the ring when shown.
        SceneObject mark = new("Chosen", active: false)
        {
            Anchored.Left(0, MarkSize, MarkSize),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/700") },
            new SceneObject("Dot") { Anchored.Middle(10, 10), new RoundedImage { Radius = CornerRadius.Capsule } },
        };
        return new(title)
        {
            new LayoutElement { Preferred = new(-1, RowHeight) }, new Touchable(), new Toggle { Mark = mark },
            new FocusRing { Radius = 12 }, new HoverShade { Radius = 12 },
            new SceneObject("Mark")
            {
                Anchored.Left(0, MarkSize, MarkSize),
                new Ring { Thickness = 2, Colour = Theme.Colour("border-strong") },
            },
            mark,
            Parts.Text(
                title, "Title 3", Anchored.Inside(36, 0, 0, 0), "text-primary", vertical: VerticalAlignment.Middle),
        };
    }
}
