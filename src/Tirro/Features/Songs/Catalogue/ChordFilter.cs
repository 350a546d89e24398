using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The row of chords on the songs page. Learners select the chords that they know, to find songs that need no
/// others.</summary>
public sealed class ChordFilter : LifecycleBehaviour
{
    private const float BallSize = 44;
    private const float BallSpacing = 54;
    private const float Height = 76;

    /// <summary>The left edge of the count on a tablet, where it follows the title.</summary>
    private const float TabletCountLeft = PageFrame.Margin + 168;

    /// <summary>The chords on offer, roughly in the order in which they are learned.</summary>
    private static readonly string[] Chords =
        ["C", "Am", "F", "G", "G7", "Dm", "Em", "C7", "A", "D", "D7", "A7", "E7", "Bb", "B7", "Bm", "Gm", "E"];

    private readonly Dictionary<string, Toggle> _toggles = [];
    private readonly TextLabel _count = Parts.Label("", "Caption 1", null, HorizontalAlignment.Right);
    private readonly HashSet<string> _selected = [];
    private readonly Action<IReadOnlyCollection<string>> _onChanged;

    public ChordFilter(Action<IReadOnlyCollection<string>> onChanged)
    {
        _onChanged = onChanged;
        RectNode content = new()
        {
            AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f),
            SizeDelta = new(2 * PageFrame.Margin + Chords.Length * BallSpacing - (BallSpacing - BallSize), 0),
        };
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Chords")
        {
            PhoneRect(), Responsive.Layouts(PhoneRect(), PhoneLandscapeRect(), Anchored.Top(Height + 12, 90)), this,
            new SceneObject("Title")
            {
                Anchored.TopLeft(PageFrame.Margin, 0, 200, 20), new DisableOnLandscape { ExceptOnTablet = true },
                Parts.Label("Tap the chords you know", "Caption 1"),
            },
            new SceneObject("Count")
            {
                CountRect(), Responsive.Layouts(CountRect(), CountRect(), Anchored.TopLeft(TabletCountLeft, 0, 68, 20)),
                new DisableOnLandscape { ExceptOnTablet = true }, _count,
            },
            new SceneObject("View")
            {
                Anchored.Bottom(Height), Responsive.Layouts(
                    Anchored.Bottom(Height), Anchored.Bottom(Height), TabletViewRect()),
                new Mask(), new FocusRow(),
                new ScrollView { Content = content, Horizontal = true, Vertical = false },
                new SceneObject("Row") { content }.With(Chords.Select(BuildChordToggle)),
            },
        };
    }

    /// <summary>Returns whether the row offers a chord. A search that was opened by a link can also contain
    /// others.</summary>
    public static bool HasChord(string chord) => Chords.Contains(chord);

    /// <summary>Shows which chords are selected; null means none.</summary>
    public void Show(IEnumerable<string>? chords)
    {
        _selected.Clear();
        _selected.UnionWith(chords ?? []);
        foreach (var (chord, toggle) in _toggles)
            toggle.SetWithoutEvent(_selected.Contains(chord));
        _count.Text = _selected.Count > 0 ? $"{_selected.Count} selected" : "";
    }

    private static RectNode PhoneRect() => Anchored.Top(Height + 20, 78);

    /// <summary>Returns the position of the chords on a tablet, where their row extends to the edge of the
    /// window.</summary>
    private static RectNode TabletViewRect()
    {
        var rect = Anchored.Bottom(Height);
        rect.SetOffsets(Vector2.Zero, new(PageFrame.WideMargin - PageFrame.Margin, Height));
        return rect;
    }

    private static RectNode CountRect() => Anchored.TopRight(PageFrame.Margin, 0, 150, 20);

    /// <summary>Returns the position beside the search field.</summary>
    private static RectNode PhoneLandscapeRect()
    {
        var rect = Anchored.Top(Height);
        rect.SetOffsets(new(400, -Height), Vector2.Zero);
        return rect;
    }

    private SceneObject BuildChordToggle(string chord, int index)
    {
        SceneObject mark = new("Chosen", active: false)
        {
            RectNode.Fill(-5), new Ring { Thickness = 2.5f, Colour = Theme.Colour("blue/700") },
            new SceneObject("Check")
            {
                Anchored.TopRight(-3, -3, 24, 24), new RoundedImage
                {
                    Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/700"),
                    Border = 2, BorderColour = Theme.Colour("surface-page"),
                },
                Parts.Icon("check", Anchored.Middle(13, 13), "white/default"),
            },
        };
        Toggle toggle = new() { Mark = mark, Changed = { isOn => SetSelected(chord, isOn) } };
        _toggles[chord] = toggle;
        return new(chord)
        {
            new RectNode
            {
                Anchor = new(0, 0.5f), Pivot = new(0, 0.5f), Position = new(PageFrame.Margin + index * BallSpacing, 0),
                SizeDelta = new(BallSize),
            },
            new Touchable(), toggle, new FocusRing { Distance = 6, IsBehind = true }, new HoverShade(),
            ChordBalls.Build(Anchored.Middle(BallSize, BallSize), chord).Object, mark,
        };
    }

    private void SetSelected(string chord, bool isOn)
    {
        if (isOn)
            PlayPageAnalytics.OnSetChordFilters(chord);
        _onChanged([.. _selected.Where(other => other != chord).Concat(isOn ? [chord] : [])]);
    }
}
