using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Where things stand on a page on which chords are practised: what to do, and the chords. On a wide screen
/// they stand side by side.</summary>
internal static class PracticeFrame
{
    private const float Edge = 60;

    private const float TaskHeight = 170;

    /// <summary>Who plays sits further away from a large window.</summary>
    private const float LargeScale = 1.3f;

    /// <summary>Above and below the chords on a wide screen.</summary>
    private const float WideMargin = 24;

    /// <summary>In the room that the title bar leaves for it.</summary>
    public static RectNode TitleRect => Anchored.Inside(Edge, 0, Edge, 0);

    /// <summary>A way out, what the page is about or how far the learner is, and an explanation.</summary>
    public static SceneObject Head(SceneObject title, Action explain, string leave = "close") => new("Head")
    {
        Anchored.Top(PageFrame.TitleHeight), title,
        Buttons.Back(RouterSingleton.GoBack, icon: leave),
        Buttons.Icon("help", explain, Anchored.Right(8, Buttons.IconSize, Buttons.IconSize), "text-primary"),
    };

    public static SceneObject Task(params IEnumerable<SceneObject> parts) =>
        new SceneObject("Task") { RectNode.Fill(), Responsive.Layouts(RectNode.Fill(), Half(0)) }.With(parts);

    /// <summary>What there is to do, below the head. In a large window it stands in the middle of its half.</summary>
    public static SceneObject Middle(params IEnumerable<SceneObject> parts)
    {
        // Scaled, it is as wide as before.
        const float narrower = (1 - 1 / LargeScale) / 2;
        RectNode lowered = new()
        {
            AnchorMin = new(narrower, 0), AnchorMax = new(1 - narrower, 0.5f), Pivot = new(0.5f, 1),
            Scale = new(LargeScale),
        };
        lowered.SetOffsets(Vector2.Zero, new(0, LargeScale * (PageFrame.TitleHeight + TaskHeight) / 2));
        return new SceneObject("Middle")
        {
            RectNode.Fill(), Responsive.Layouts(RectNode.Fill(), RectNode.Fill(), lowered),
        }.With(parts);
    }

    /// <summary>A bar at the lower edge of the task, or of the whole page in a large window.</summary>
    public static SceneObject Bar(SceneObject bar) => new("Bar")
    {
        RectNode.Fill(),
        Responsive.Layouts(
            RectNode.Fill(), RectNode.Fill(), new() { AnchorMin = Vector2.Zero, AnchorMax = new(2, 1) }), bar,
    };

    /// <summary>Between these distances from the upper and the lower edge of an upright screen. In a large window a bar
    /// may lie below them.</summary>
    public static SceneObject Chords(float top, float bottom, SceneObject chords, float bar = 0)
    {
        var upright = Anchored.Inside(PageFrame.Margin, top, PageFrame.Margin, bottom);
        var wide = Half(0.5f);
        wide.SetOffsets(new(PageFrame.Margin, WideMargin), new(-PageFrame.Margin, -WideMargin));
        var large = Half(0.5f);
        large.SetOffsets(new(PageFrame.Margin, WideMargin + bar), new(-PageFrame.Margin, -WideMargin));
        return new SceneObject("Chords") { upright, Responsive.Layouts(upright, wide, large) }.With(
            new SceneObject("Upper part") { new TopAligned { Shape = chords.Rect.SizeDelta } }
                .With(chords.With(new FillScaled())));
    }

    /// <summary>For links that name no chord of this instrument.</summary>
    public static SceneObject Nothing() => new("Nothing to practise", active: false)
    {
        RectNode.Fill(), PageFrame.Background(), PageFrame.TitleBar("Chord practice", RouterSingleton.GoBack),
        new SceneObject("Message")
        {
            Anchored.Middle(300, 290), new VerticalGroup { Spacing = 12, ForceExpand = (true, false) },
            new SceneObject("Sign") { new LayoutElement { Preferred = new(-1, 96) }, Pictures.Empty("chord-grid") },
            new SceneObject("Title")
            {
                Parts.Label("No chords here", "Heading 2", align: HorizontalAlignment.Center),
            },
            new SceneObject("Words")
            {
                Parts.Label(
                    "This link has none that your ukulele knows. Look some up, and play those.", "Body 1",
                    align: HorizontalAlignment.Center),
            },
            Buttons.Primary(
                "Look up chords", static () => RouterSingleton.PushUrl(ChordLibraryPage.Address),
                Anchored.Middle(300, 52)),
        },
    };

    private static RectNode Half(float left) => new() { AnchorMin = new(left, 0), AnchorMax = new(left + 0.5f, 1) };
}
