using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Builds the cards with chords for the three exercises.</summary>
internal static class ChordPracticeItems
{
    /// <summary>The minimum font size of chord names, so that "G♯ augmented seventh" fits in half of a
    /// screen.</summary>
    public const float LongNameSize = 11;

    private const float ButtonSize = 44;

    /// <summary>Builds the item for the chord practice, large enough to be seen while playing.</summary>
    public static ChordPracticeItem BuildForPractice(PracticeBalls balls, ChordPracticePlayer player)
    {
        var title = Parts.Label("", "Heading 2", vertical: VerticalAlignment.Middle);
        var fretboard = Fretboards.Build(FretboardMeasures.Practice, withNames: true);
        ChordPracticeItem? item = null;
        var (hear, watch) = BuildButtons(() => item, Anchored.TopRight(68, 16, ButtonSize, ButtonSize),
            Anchored.TopRight(16, 16, ButtonSize, ButtonSize));
        item = new()
        {
            Object = ScaleToFill(Cards.Card("Chord", Anchored.Middle(372, 456)).With(
                new SceneObject("Name") { Anchored.TopLeft(16, 16, 230, ButtonSize), title }, hear, watch,
                new SceneObject("Diagram") { Anchored.Top(376, 72), fretboard })),
            Fretboard = fretboard, Balls = balls, Title = title, ChordReferenceAudioButton = hear,
            ShowVideoButton = watch, Player = player,
        };
        return item;
    }

    /// <summary>Builds one of the two chords of the chord minute.</summary>
    public static ChordPracticeItem BuildForMinute(ChordPracticePlayer player)
    {
        PracticeBalls ball = new(Anchored.Middle(180, PracticeBall.Size));
        var title = Parts.Label(
            "", "Title 2", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);
        title.Wrap = false;
        title.MinSize = LongNameSize;
        var fretboard = Fretboards.Build(new(33, 36));
        SceneObject frame = new("Current", active: false)
        {
            RectNode.Fill(-5), new RoundedImage
            {
                Radius = Cards.Radius + 5, Border = 3, BorderColour = Theme.Colour("accent1"),
                Shadow = Theme.Elevation("2"),
            },
        };
        ChordPracticeItem? item = null;
        var (hear, watch) = BuildButtons(() => item, Button(-26), Button(26));
        item = new()
        {
            Object = Cards.Card("Chord", Anchored.Middle(180, 384)).With(
                frame, new SceneObject("Ball") { Anchored.Top(PracticeBall.Size, 14), ball.Object },
                new SceneObject("Name") { Anchored.Top(24, 102, 8), title },
                new SceneObject("Diagram") { Anchored.Top(172, 142), fretboard }, hear, watch),
            Fretboard = fretboard, Balls = ball, Title = title, Frame = frame, ChordReferenceAudioButton = hear,
            ShowVideoButton = watch, Player = player,
        };
        return item;

        static RectNode Button(float x) => new()
        {
            Anchor = new(0.5f, 0), Pivot = new(0.5f, 0), Position = new(x, 14), SizeDelta = new(40, 40),
        };
    }

    /// <summary>Builds an answer of the chord quiz. Its fingers have no colours, since these would give the chord
    /// away.</summary>
    public static ChordPracticeItem BuildAnswer()
    {
        var fretboard = Fretboards.Build(new(36, 40), colourFingers: false);
        return new()
        {
            Object = new("Diagram") { Anchored.Top(190, 10), fretboard }, Fretboard = fretboard,
        };
    }

    /// <summary>Scales something to fill its parent.</summary>
    public static SceneObject ScaleToFill(SceneObject content) => content.With(new FillScaled());

    private static (SceneObject Hear, SceneObject Watch) BuildButtons(
        Func<ChordPracticeItem?> item, RectNode listenRect, RectNode videoRect) =>
        (Buttons.Round("volume", () => item()?.PlayChordSound(), listenRect, background: "surface-sunken"),
            Buttons.Round("video", () => item()?.ShowChordVideo(), videoRect, background: "surface-sunken"));
}
