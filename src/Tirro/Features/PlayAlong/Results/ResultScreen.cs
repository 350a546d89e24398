using Orvo.UI;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// The last result in a song, and how each of its chords gets on.
internal sealed class ResultScreen : Behaviour
{
    private const float ButtonRoom = 100;

    public static PageEntry Entry { get; } = new("karaoke/results", "Your results", Build);

    public static string AddressOf(string songId) => $"karaoke/{songId}/results/";

    /// What was played meanwhile counts.
    protected override void EnableStep()
    {
        foreach (var child in Object.Children.ToList())
            child.Destroy();
        var model = CoreModelLocator.CoreModel.Value;
        Object.Add(Summary([.. model.ChordHistory.GetHistory(2)]));
        Object.Add(new SceneObject("Guide")
        {
            Parts.Label("Each line is one chord over the last five weeks, in all the songs that you play.", "Body 2"),
        });
        var now = Stage.Running.Clock.UtcNow.UtcDateTime;
        foreach (var chord in model.TirrookeData.chordList)
            Object.Add(ChordResultCardWeekly.Build(chord, ChordWeeks.Of(model.ChordHistory, chord, now)));
    }

    private static SceneObject Build()
    {
        var upright = Place.Bottom(Buttons.Height, 24, PageFrame.Margin);
        RectNode wide = new()
        {
            Anchor = Vector2.One, Pivot = Vector2.One, Position = new(-20, -8),
            SizeDelta = new(170, Buttons.CardHeight),
        };
        return new("Results")
        {
            RectNode.Fill(), PageFrame.Ground(),
            PageFrame.Column(PageFrame.TitleHeight, ButtonRoom, 0, new SceneObject("Chords")
            {
                new VerticalGroup { Spacing = 12, ForceExpand = (true, false) }, new ResultScreen(),
            }),
            PageFrame.TitleBar("Your results", Leave),
            Buttons.Primary("Play again", Leave, upright, "replay").With(Screens.Places(upright, wide)),
        };
    }

    private static void Leave() => RouterSingleton.PopUrl();

    /// The latest result comes first, and after it the one before.
    private static SceneObject Summary(IReadOnlyList<ChordHistoryDatapoint> results)
    {
        var (heard, due) = results is [var last, ..] ? (last.repetitions.Sum(), last.totalChords.Sum()) : (0, 0);
        var more = results is [_, var before] ? heard - before.repetitions.Sum() : 0;
        return new("This song")
        {
            new LayoutElement { Preferred = new(-1, 176) }, new Mask { Radius = 24 },
            new RoundedImage { Radius = 24, Gradient = Looks.Gradient("songs gradient") },
            new SceneObject("Ornament") { Place.Middle(0, 0) }.With(Parts.Rosette(
                0, 0, 160, 0.12f, (1.1f, 0.03f), (0.9f, 0.06f), (0.7f, 0.03f), (0.5f, 0.06f))),
            Line("This song", "Overline", 22), Line($"{heard}", "Number 1", 38, 66),
            Line($"chords right out of {due}", "Title 2", 106),
            Line(more > 0 ? $"{more} more than last time" : "", "Caption 1", 134),
        };
    }

    private static SceneObject Line(string text, string style, float y, float height = 24) =>
        Parts.Text(text, style, Place.Top(height, y), "white/default", HorizontalAlignment.Center);
}
