using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Browser;

/// <summary>Lets the learner select the chords that they know, to find songs that need no others.</summary>
public sealed class ChordFilter : LifecycleBehaviour
{
    private const float Size = 44;
    private const float Step = 54;
    private const float Height = 76;

    /// <summary>The left edge of the count on a tablet, where it follows the title.</summary>
    private const float CountBeside = PageFrame.Margin + 96;

    /// <summary>The chords on offer, roughly in the order in which they are learned.</summary>
    private static readonly string[] Chords =
        ["C", "Am", "F", "G", "G7", "Dm", "Em", "C7", "A", "D", "D7", "A7", "E7", "Bb", "B7", "Bm", "Gm", "E"];

    private readonly Dictionary<string, Toggle> _toggles = [];
    private readonly TextLabel _count = Parts.Label("", "Caption 1", null, HorizontalAlignment.Right);
    private readonly HashSet<string> _known = [];
    private readonly Action<IReadOnlyCollection<string>> _chosen;

    public ChordFilter(Action<IReadOnlyCollection<string>> chosen)
    {
        _chosen = chosen;
        RectNode content = new()
        {
            AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f),
            SizeDelta = new(2 * PageFrame.Margin + Chords.Length * Step - (Step - Size), 0),
        };
        _ = new SceneObject("Chords")
        {
            Upright(), Responsive.Layouts(Upright(), Wide(), Anchored.Top(Height + 12, 90)), this,
            new SceneObject("Title")
            {
                Anchored.At(PageFrame.Margin, 0, 200, 20), new DisableOnLandscape { ExceptOnTablet = true },
                Parts.Label("Chords I know", "Caption 1"),
            },
            new SceneObject("Count")
            {
                Count(), Responsive.Layouts(Count(), Count(), Anchored.At(CountBeside, 0, 68, 20)),
                new DisableOnLandscape { ExceptOnTablet = true }, _count,
            },
            new SceneObject("View")
            {
                Anchored.Bottom(Height), Responsive.Layouts(Anchored.Bottom(Height), Anchored.Bottom(Height), ToEdge()),
                new Mask(), new FocusRow(),
                new ScrollView { Content = content, Horizontal = true, Vertical = false },
                new SceneObject("Row") { content }.With(Chords.Select(Ball)),
            },
        };
    }

    /// <summary>Whether the row has a chord. A search that was opened by a link can contain others.</summary>
    public static bool Offers(string chord) => Chords.Contains(chord);

    public void Show(IEnumerable<string>? known)
    {
        _known.Clear();
        _known.UnionWith(known ?? []);
        foreach (var (chord, toggle) in _toggles)
            toggle.SetWithoutEvent(_known.Contains(chord));
        _count.Text = _known.Count > 0 ? $"{_known.Count} selected" : "";
    }

    private static RectNode Upright() => Anchored.Top(Height + 20, 78);

    /// <summary>On a tablet the row of chords extends to the edge of the window.</summary>
    private static RectNode ToEdge()
    {
        var place = Anchored.Bottom(Height);
        place.SetOffsets(Vector2.Zero, new(PageFrame.WideMargin - PageFrame.Margin, Height));
        return place;
    }

    private static RectNode Count() => Anchored.TopRight(PageFrame.Margin, 0, 150, 20);

    /// <summary>The position beside the search field.</summary>
    private static RectNode Wide()
    {
        var place = Anchored.Top(Height);
        place.SetOffsets(new(400, -Height), Vector2.Zero);
        return place;
    }

    private SceneObject Ball(string chord, int place)
    {
        SceneObject chosen = new("Chosen", active: false)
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
        Toggle toggle = new() { Mark = chosen, Changed = { isOn => Choose(chord, isOn) } };
        _toggles[chord] = toggle;
        return new(chord)
        {
            new RectNode
            {
                Anchor = new(0, 0.5f), Pivot = new(0, 0.5f), Position = new(PageFrame.Margin + place * Step, 0),
                SizeDelta = new(Size),
            },
            new Touchable(), toggle, new FocusRing { Distance = 6 }, new HoverShade(),
            ChordBalls.Build(Anchored.Middle(Size, Size), chord).Object, chosen,
        };
    }

    private void Choose(string chord, bool isOn)
    {
        if (isOn)
            PlayPageAnalytics.OnSetChordFilters(chord);
        _chosen([.. _known.Where(known => known != chord).Concat(isOn ? [chord] : [])]);
    }
}
