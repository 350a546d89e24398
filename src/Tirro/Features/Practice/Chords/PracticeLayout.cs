using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Lays out the practice pages: the task with its instructions, and the chords below it. On a wide screen they
/// are side by side.</summary>
internal static class PracticeLayout
{
    private const float TitleMargin = 60;

    private const float TaskHeight = 170;

    /// <summary>The scale of the task in a large window, which is seen from further away.</summary>
    private const float LargeScale = 1.3f;

    /// <summary>The space above and below the chords on a wide screen.</summary>
    private const float WideMargin = 24;

    /// <summary>The space in the title bar between the buttons.</summary>
    public static RectNode TitleRect => Anchored.Inside(TitleMargin, 0, TitleMargin, 0);

    /// <summary>Builds the title bar with a button to leave, a title or a progress bar, and a button for
    /// help.</summary>
    public static SceneObject BuildTitleBar(SceneObject title, Action explain, string leave = "close") => new("Head")
    {
        Anchored.Top(PageFrame.TitleHeight), title,
        Buttons.Back(RouterSingleton.GoBack, icon: leave),
        Buttons.Icon("help", explain, Anchored.Right(8, Buttons.IconSize, Buttons.IconSize), "text-primary"),
    };

    public static SceneObject PlaceTask(params IEnumerable<SceneObject> parts) =>
        new SceneObject("Task") { RectNode.Fill(), Responsive.Layouts(RectNode.Fill(), HalfRect(0)) }.With(parts);

    /// <summary>Lays out the task below the title bar. In a large window it is centred in its half.</summary>
    public static SceneObject PlaceInMiddle(params IEnumerable<SceneObject> parts)
    {
        // The task is laid out narrower, so that it is as wide as its half of the page once it is scaled up.
        const float sideMargin = (1 - 1 / LargeScale) / 2;
        RectNode lowered = new()
        {
            AnchorMin = new(sideMargin, 0), AnchorMax = new(1 - sideMargin, 0.5f), Pivot = new(0.5f, 1),
            Scale = new(LargeScale),
        };
        // The upper edge is half of the enlarged height above the middle.
        lowered.SetOffsets(Vector2.Zero, new(0, LargeScale * (PageFrame.TitleHeight + TaskHeight) / 2));
        return new SceneObject("Middle")
        {
            RectNode.Fill(), Responsive.Layouts(RectNode.Fill(), RectNode.Fill(), lowered),
        }.With(parts);
    }

    /// <summary>Lays out a question below the title bar. In a large window it stands above all of its
    /// answers.</summary>
    /// <param name="top">The distance of the question from the upper edge on a smaller screen.</param>
    /// <param name="parts">The objects with the question.</param>
    public static SceneObject PlaceQuestion(float top, params IEnumerable<SceneObject> parts)
    {
        RectNode raised = new()
        {
            AnchorMin = Vector2.Zero, AnchorMax = Vector2.One, Pivot = new(0.5f, 1), Scale = new(LargeScale),
        };
        raised.SetOffsets(Vector2.Zero, new(0, LargeScale * top - PageFrame.TitleHeight));
        return new SceneObject("Task")
        {
            RectNode.Fill(), Responsive.Layouts(RectNode.Fill(), HalfRect(0), RectNode.Fill()),
            new SceneObject("Question")
            {
                RectNode.Fill(), Responsive.Layouts(RectNode.Fill(), RectNode.Fill(), raised),
            }.With(parts),
        };
    }

    /// <summary>Returns the space for the answers in a large window: below the question, and far enough above a bar
    /// for the explanation of the exercise.</summary>
    public static RectNode PlaceAnswers(float questionHeight, float barHeight) => Anchored.Inside(
        WideMargin, PageFrame.TitleHeight + LargeScale * questionHeight, WideMargin, barHeight + 2 * WideMargin);

    /// <summary>Places the chords.</summary>
    /// <param name="top">On an upright screen, the distance from the upper edge.</param>
    /// <param name="bottom">On an upright screen, the distance from the lower edge.</param>
    /// <param name="chords">The chords, which are scaled to fill the space.</param>
    /// <param name="large">The space in a large window. If null, it is the same as on a phone in landscape.</param>
    public static SceneObject PlaceChords(float top, float bottom, SceneObject chords, RectNode? large = null)
    {
        var upright = Anchored.Inside(PageFrame.Margin, top, PageFrame.Margin, bottom);
        var wide = HalfRect(0.5f);
        wide.SetOffsets(new(PageFrame.Margin, WideMargin), new(-PageFrame.Margin, -WideMargin));
        return new SceneObject("Chords") { upright, Responsive.Layouts(upright, wide, large) }.With(
            new SceneObject("Upper part") { new TopAligned { ContentSize = chords.Rect.SizeDelta } }
                .With(chords.With(new FillScaled())));
    }

    /// <summary>Builds the message for links without any chord that the learner's instrument has.</summary>
    public static SceneObject BuildNoChordsMessage() => new("Nothing to practise", active: false)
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
                "Look up chords", static () => RouterSingleton.PushUrl(ChordLibraryPage.PageUrl),
                Anchored.Middle(300, 52)),
        },
    };

    private static RectNode HalfRect(float left) => new() { AnchorMin = new(left, 0), AnchorMax = new(left + 0.5f, 1) };
}
