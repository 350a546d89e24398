using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows how often each chord of a song was heard, with advice and a link to more results.</summary>
internal sealed class EndScreenResults
{
    /// <summary>The space for shadows at the edges of the list.</summary>
    private const float ShadowMargin = 10;

    private const float Gap = 12;
    private const float ResultsHeight = 60;
    private const float AdviceHeight = 72;

    private readonly SceneObject _chords = new("Heard chords")
    {
        new VerticalGroup { Spacing = Gap, ForceExpand = (true, false) },
    };
    private readonly TextLabel _adviceText =
        Parts.Label("", "Body 2", "text-primary", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _advice;
    private string _adviceUrl = "";

    /// <summary>Builds a list that scrolls, since a phone hasn't the height for songs with many chords.</summary>
    public EndScreenResults(Action<string> open, Action showResults)
    {
        _advice = Cards.Link("Advice", () => open(_adviceUrl), AdviceHeight).With(
            Parts.Icon("chord-grid", Anchored.Left(18, 24, 24), "action-primary"),
            new SceneObject("Words") { Anchored.Inside(58, 0, 44, 0), _adviceText });
        var column = Anchored.Top(0);
        Object = new("Chords")
        {
            Anchored.Inside(-ShadowMargin, 40 - ShadowMargin, -ShadowMargin, 0), new Mask(),
            new ScrollView { Content = column },
            new SceneObject("Column")
            {
                column, new SizeToContent { Vertical = Fit.Preferred },
                new VerticalGroup { Padding = new(ShadowMargin), Spacing = Gap, ForceExpand = (true, false) },
                _chords, _advice, Cards.Link("More results", showResults, ResultsHeight).With(Parts.Text(
                    "See how each chord gets on", "Title 3", Anchored.Inside(20, 0, 44, 0),
                    vertical: VerticalAlignment.Middle)),
            },
        };
    }

    public SceneObject Object { get; }

    /// <summary>Raised with each chord and how often it was heard, as text to report: "C3,G0,Am2".</summary>
    public SceneEvent<string> ShowEndScreenAnalytics { get; } = new();

    public void Show(
        ChordHistoryDatapoint played, IEnumerable<string> chords, (string Text, string Url)? advice, bool isNew)
    {
        ClearChordBalls();
        List<string> score = [];
        List<SceneObject> balls = [];
        foreach (var chord in chords)
        {
            var (repetitions, total) = FindCounts(chord, played);
            score.Add($"{chord}{repetitions}");
            balls.Add(CreateBall(chord, repetitions, total));
        }

        _chords.With(balls.Chunk(2).Select(BuildRow));

        if (isNew)
            ShowEndScreenAnalytics.Raise(string.Join(',', score));
        (_adviceText.Text, _adviceUrl) = advice ?? ("", "");
        _advice.Active = advice is not null;
    }

    private void ClearChordBalls() => _chords.DestroyChildren();

    /// <summary>Puts up to two chords side by side. A single one takes half of the width.</summary>
    private static SceneObject BuildRow(SceneObject[] balls) => new SceneObject("Row")
    {
        new HorizontalGroup { Spacing = Gap, ForceExpand = (true, false) },
    }.With(balls.Length > 1 ? balls : [.. balls, new("Empty half") { new LayoutElement { Preferred = Vector2.Zero } }]);

    private static SceneObject CreateBall(string chord, int repetitions, int total)
    {
        TirroChordBallWithRepetitions ball = new();
        ball.SetChord(chord);
        ball.SetTotal(total);
        ball.SetRepetitions(repetitions);
        return ball.Object;
    }

    private static (int Repetitions, int Total) FindCounts(string chord, ChordHistoryDatapoint played) =>
        Array.IndexOf(played.labels, chord) is >= 0 and var index
            ? (played.repetitions[index], played.totalChords[index]) : (0, 0);
}
