using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Tells at the end of a song which chords were heard, and leads on.</summary>
internal sealed class EndScreen
{
    /// <summary>Room for the shadows of what stands at an edge.</summary>
    private const float Shade = 10;

    private const float Gap = 12;
    private const float Corner = 28;
    private const float ResultsHeight = 60;
    private const float AdviceHeight = 72;

    private static readonly string[] Praise =
        ["All the way through!", "A good start!", "Lovely playing!", "You nailed it!"];

    private readonly TextLabel _praise = Centred("Heading 1"), _summary = Centred("Body 1");
    private readonly SceneObject _stars = new("Stars") { Place.Top(64) };
    private readonly SceneObject _chords = new("Heard chords")
    {
        new GridGroup { CellSize = TirroChordBallWithRepetitions.Size, Spacing = new(Gap), Columns = 2 },
    };
    private readonly TextLabel _adviceText =
        Parts.Label("", "Body 2", "text-primary", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _heard, _advice;
    private readonly UnheardCard _unheard;
    private string _practice = "";
    private readonly ParticleBurst _confetti = new() { Origin = new(0.5f, 0.75f), Spread = 160 };

    public EndScreen(Action close, Action listen, Action<string> open, Action showResults, SceneObject buttons)
    {
        _unheard = new(listen);
        _advice = Cards.Leading("Advice", () => open(_practice), AdviceHeight).With(
            Parts.Icon("chord-grid", Place.Left(18, 24, 24), "action-primary"),
            new SceneObject("Words") { Place.Inside(58, 0, 44, 0), _adviceText });
        _heard = Heard(_chords, _advice, Cards.Leading("More results", showResults, ResultsHeight).With(Parts.Text(
            "See how each chord gets on", "Title 3", Place.Inside(20, 0, 44, 0), vertical: VerticalAlignment.Middle)));
        _confetti.Colours.AddRange("acdefg".Select(static chord => Looks.ChordColour($"{chord}")));
        RectNode hero = Place.Top(292), words = Place.Top(160, 60), chords = Place.Inside(20, 316, 20, 148),
            leave = Place.Bottom(130, 14, 20);
        Object = new("End screen", active: false)
        {
            RectNode.Fill(), new RoundedImage { Colour = Looks.Colour("surface-page") },
            new SceneObject("Praise")
            {
                // Beside the chords its corners lie below the page.
                hero, Screens.Places(hero, Share(0, 0.42f, 0, 0, -Corner)), new Mask(),
                new RoundedImage { Gradient = Looks.Gradient("songs gradient"), Radius = new(0, 0, Corner, Corner) },
                new SceneObject("Ornament") { Place.Middle(0, 0) }.With(Parts.Waves(44, 1.55f, 8, 0.12f)),
                new SceneObject("Words")
                {
                    words, Screens.Places(words, Place.Middle(360, 160)), _stars,
                    new SceneObject("How it went") { Place.Top(38, 70, 12), _praise },
                    new SceneObject("Summary") { Place.Top(48, 112, 24), _summary },
                },
            },
            new SceneObject("Results")
            {
                chords, Screens.Places(chords, Share(0.42f, 1, 24, 24, 84)),
                Parts.Text("Chords we heard", "Heading 3", Place.Top(28)),
                _heard, _unheard.Object,
            },
            new SceneObject("Ways on") { leave, Screens.Places(leave, Below()), buttons },
            Buttons.Icon("close", close, Place.At(8, 6, Buttons.IconSize, Buttons.IconSize), "white/default"),
            new SceneObject("Confetti") { RectNode.Fill(), _confetti },
        };
    }

    public SceneObject Object { get; }

    /// <summary>With each chord and how often it was heard: "C3,G0,Am2".</summary>
    public SceneEvent<string> ShowEndScreenAnalytics { get; } = new();

    public void Hide() => Object.Active = false;

    /// <summary>The learner may have allowed it just now.</summary>
    public void ShowHearing(string? missing) => _unheard.Show(missing);

    /// <summary>Whoever has seen it before is not celebrated again.</summary>
    public void Show(
        SongResult ended, string song, IEnumerable<string> chords, IReadOnlyList<string> chordsInOrder, bool isNews)
    {
        var (stars, result) = ended;
        _stars.DestroyChildren();
        _chords.DestroyChildren();
        _stars.Add(Stars.Arch(stars));
        var (heard, due) = (0, 0);
        List<string> score = [];
        foreach (var chord in chords)
        {
            var (repetitions, total) = CountOf(chord, result);
            (heard, due) = (heard + repetitions, due + total);
            score.Add($"{chord}{repetitions}");
            _chords.Add(TirroChordBallWithRepetitions.Build(chord, repetitions, total));
        }

        // Nobody who heard little is told that all went well.
        var praise = result is null ? stars : Math.Min(stars, ChordAdvice.StarsFor(heard, due));
        _praise.Text = Praise[Math.Clamp(praise, 0, Stars.Most)];
        if (isNews && result is not null)
            ShowEndScreenAnalytics.Raise(string.Join(',', score));
        _summary.Text = result is null ? song
            : heard > 0 ? $"{heard} of {due} chords right in {song}"
            : "No chord was heard yet. Strum a little nearer to the microphone.";
        var advice = result is { } played ? ChordAdvice.For(played, chordsInOrder) : null;
        (_adviceText.Text, _practice) = advice ?? ("", "");
        _advice.Active = advice is not null;
        (_heard.Active, _unheard.Object.Active) = (result is not null, result is null);
        Object.Active = true;
        if (isNews && praise > 1)
            _confetti.Play();
    }

    /// <summary>Songs with many chords need more room than a phone has.</summary>
    private static SceneObject Heard(params IEnumerable<SceneObject> cards)
    {
        var column = Place.Top(0);
        return new("Chords")
        {
            Place.Inside(-Shade, 40 - Shade, -Shade, 0), new Mask(), new ScrollView { Content = column },
            new SceneObject("Column")
            {
                column, new SizeToContent { Vertical = Fit.Preferred },
                new VerticalGroup { Padding = new(Shade), Spacing = Gap, ForceExpand = (true, false) },
            }.With(cards),
        };
    }

    private static RectNode Share(float from, float to, float top, float margin, float bottom)
    {
        RectNode place = new() { AnchorMin = new(from, 0), AnchorMax = new(to, 1) };
        place.SetOffsets(new(margin, bottom), new(-margin, -top));
        return place;
    }

    private static RectNode Below()
    {
        RectNode place = new() { AnchorMin = new(0.42f, 0), AnchorMax = new(1, 0) };
        place.SetOffsets(new(18, 16), new(-18, 16 + Buttons.Height));
        return place;
    }

    private static TextLabel Centred(string style) =>
        Parts.Label("", style, "white/default", HorizontalAlignment.Center);

    private static (int Repetitions, int Total) CountOf(string chord, ChordHistoryDatapoint? result) =>
        result is { } played && Array.IndexOf(played.labels, chord) is >= 0 and var place
            ? (played.repetitions[place], played.totalChords[place]) : (0, 0);
}
