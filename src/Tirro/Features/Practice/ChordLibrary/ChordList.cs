/*
 * Builds a column with a title above a masked card, in which the chords' rows scroll. The owner
 * sets the title, adds rows to Parent and sets IsEmpty whenever the rows change, because nothing
 * here counts them. The whole column starts inactive, and this class doesn't activate it.
 */
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The list of chords on a wide screen.</summary>
public sealed class ChordList
{
    private const float TitleHeight = 36;

    private readonly SceneObject _card;
    private readonly SceneObject _emptyText;

    public ChordList()
    {
        // The scroll view moves this node, which is also the rect of Parent. Parent grows to the
        // preferred height of its rows, which gives the scroll view its content height.
        var rows = Anchored.Top(0);
        ScrollView scroll = new() { Content = rows };
        Parent = new("Chords")
        {
            rows, new VerticalGroup { Padding = new(8), Spacing = 4, ForceExpand = (true, false) },
            new SizeToContent { Vertical = Fit.Preferred },
        };
        _card = new("Card")
        {
            Anchored.Inside(0, TitleHeight + 6, 0, 0),
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            new SceneObject("Window") { new Mask { Radius = Cards.Radius }, scroll, Parent },
        };
        _emptyText = Parts.Text("None yet", "Body 2", Anchored.Top(24, TitleHeight + 6), "text-secondary");
        _emptyText.Active = false;
        var rect = BuildColumnRect(348, 150, 16);
        Object = new("List", active: false)
        {
            rect, Responsive.Layouts(rect, BuildColumnRect(348, 150, 16), BuildColumnRect(428, 220, 24)),
            new SceneObject("Title") { Anchored.Top(TitleHeight), Title }, _card, _emptyText,
        };
    }

    public SceneObject Object { get; }

    public TextLabel Title { get; } = Parts.Label("", "Title 1", vertical: VerticalAlignment.Middle);

    /// <summary>Shows a text in place of the empty list.</summary>
    public bool IsEmpty
    {
        set
        {
            // Card and text cover the same place below the title, so just one of them is active.
            _card.Active = !value;
            _emptyText.Active = value;
        }
    }

    /// <summary>The parent of the chords' rows.</summary>
    public SceneObject Parent { get; }

    /// <summary>
    /// Stretches over the parent's height, less the bottom margin, at a fixed distance from its
    /// left edge. With 348, 150 and 16, the column reaches from 348 to 498 and ends 16 above the
    /// bottom.
    /// </summary>
    private static RectNode BuildColumnRect(float left, float width, float bottom)
    {
        RectNode rect = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        rect.SetOffsets(new(left, bottom), new(left + width, 0));
        return rect;
    }
}
