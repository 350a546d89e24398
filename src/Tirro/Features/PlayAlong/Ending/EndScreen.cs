using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The page at the end of a song: stars, how often each chord was heard, and what to do next.</summary>
internal sealed class EndScreen
{
    private const float PanelRadius = 28;

    /// <summary>On a wide page, the praise is on the left and the chords are on the right. This is the border between
    /// them, as a fraction of the page's width.</summary>
    private const float PanelBorder = 0.42f;

    private readonly TextLabel _praise = BuildCentredText("Heading 1");
    private readonly TextLabel _summary = BuildCentredText("Body 1");
    private readonly SceneObject _stars = new("Stars") { Anchored.Top(64) };
    private readonly EndScreenMicrophone _microphoneNote;
    private readonly ParticleBurst _confetti = new() { Origin = new(0.5f, 0.75f), Spread = 160 };

    /// <param name="close">Leaves the song.</param>
    /// <param name="allowListening">Asks for what the microphone lacks to hear the learner.</param>
    /// <param name="open">Opens a page by its URL.</param>
    /// <param name="showResults">Opens the page with the results of the last weeks.</param>
    /// <param name="buttons">The buttons at the bottom.</param>
    public EndScreen(Action close, Action allowListening, Action<string> open, Action showResults, SceneObject buttons)
    {
        _microphoneNote = new(allowListening);
        Results = new(open, showResults);
        _confetti.Colours.AddRange("acdefg".Select(static chord => Theme.ChordColour($"{chord}")));
        var praiseRect = Anchored.Top(292);
        var summaryRect = Anchored.Top(160, 52);
        var resultsRect = RectNode.Fill();
        var chordsRect = Anchored.Inside(20, 316, 20, 148);
        var buttonsRect = Anchored.Bottom(130, 14, 20);
        Object = new("End screen", active: false)
        {
            RectNode.Fill(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            new SceneObject("Praise")
            {
                // On a wide page the picture reaches below the edge, which hides its rounded corners.
                praiseRect, Responsive.Layouts(praiseRect, BuildRectAcross(0, PanelBorder, -PanelRadius)), new Mask(),
                new RoundedImage
                {
                    Gradient = Theme.Gradient("songs gradient"), Radius = new(0, 0, PanelRadius, PanelRadius),
                },
                new SceneObject("Ornament") { Anchored.Middle(0, 0) }.With(Parts.Waves(44, 1.55f, 8, 0.12f)),
                new SceneObject("Words")
                {
                    summaryRect, Responsive.Layouts(summaryRect, Anchored.Middle(360, 160)), _stars,
                    new SceneObject("How it went") { Anchored.Top(38, 72, 12), _praise },
                    new SceneObject("Summary") { Anchored.Top(48, 110, 24), _summary },
                    // Toasts have room between the summary and the chords.
                    new SceneObject("Header") { Anchored.Top(158), new PageHeader(), new DisableOnLandscape() },
                },
            },
            new SceneObject("Below")
            {
                resultsRect, Responsive.Layouts(resultsRect, BuildRectAcross(PanelBorder, 1, 0)),
                new SceneObject("Together")
                {
                    RectNode.Fill(), new MaxPageSize { MaxSize = new(600, 620) }, new SceneObject("Results")
                    {
                        chordsRect, Responsive.Layouts(chordsRect, Anchored.Inside(24, 24, 24, 84)),
                        Parts.Text("Chords we heard", "Heading 3", Anchored.Top(28)),
                        Results.Object, _microphoneNote.Object,
                    },
                    new SceneObject("Next steps")
                    {
                        buttonsRect, Responsive.Layouts(buttonsRect, Anchored.Bottom(Buttons.Height, 16, 18)),
                        new PageFooter(), buttons,
                    },
                },
            },
            Buttons.Back(close, icon: "close", colour: "white/default"),
            new SceneObject("Confetti") { RectNode.Fill(), _confetti },
        };
    }

    public SceneObject Object { get; }

    public EndScreenResults Results { get; }

    public void Hide() => Object.Active = false;

    /// <summary>Shows why the learner can't be heard. That may change while the page is open.</summary>
    public void ShowObstacle(HearingObstacle obstacle) => _microphoneNote.Show(obstacle);

    /// <summary>Opens the page with the result of a song.</summary>
    /// <param name="result">What the learner has played.</param>
    /// <param name="verdict">What it is worth.</param>
    /// <param name="chords">The song's chords, each once.</param>
    /// <param name="isNew">Whether the song has just ended. Only then there is confetti.</param>
    public void Show(SongResult result, SongVerdict verdict, IEnumerable<string> chords, bool isNew)
    {
        _stars.DestroyChildren();
        if (result.Stars > 0)
            _stars.Add(Stars.Arch(result.Stars));
        if (result.HeardChords is { } played)
            Results.Show(played, chords, verdict.Advice, isNew);
        _praise.Text = verdict.Praise;
        _summary.Text = verdict.Summary;
        Results.Object.Active = result.HeardChords is not null;
        _microphoneNote.Object.Active = result.HeardChords is null;
        Object.Active = true;
        if (isNew && verdict.IsSuccess)
            _confetti.Play();
    }

    /// <summary>Lays out a part of a wide page, between two fractions of the page's width.</summary>
    private static RectNode BuildRectAcross(float left, float right, float bottom)
    {
        RectNode rect = new() { AnchorMin = new(left, 0), AnchorMax = new(right, 1) };
        rect.SetOffsets(new(0, bottom), Vector2.Zero);
        return rect;
    }

    private static TextLabel BuildCentredText(string style) =>
        Parts.Label("", style, "white/default", HorizontalAlignment.Center);
}
