using System.Numerics;
using ContentBuilder.Chords;
using ContentBuilder.Strings;

namespace ContentBuilder.Videos;

/// <summary>The instrument of a video: where it is pressed down, and which strings ring. What is heard is what is
/// seen.</summary>
internal sealed class Ukulele(Tuning tuning)
{
    public const int Strings = 4;

    /// <summary>Seconds, when all ring one after the other.</summary>
    public const float BetweenStrings = 0.32f;

    /// <summary>In seconds; then a string looks a third as wide.</summary>
    private const double Fading = 1.1;

    private const double Softest = 0.15;

    private const int Widths = 3;

    private readonly StringInstrument _sound = new(tuning == Tuning.Standard ? Body.Ukulele : Body.Baritone);
    private readonly List<(int String, double Second, float Strength)> _struck = [];

    public Tuning Tuning => tuning;

    /// <summary>Of the strings, from the one nearest to the player's chin on.</summary>
    public string Names { get; } = tuning == Tuning.Standard ? "GCEA" : "DGBE";

    /// <summary>Each finger, by its number.</summary>
    public Press?[] Presses { get; } = new Press?[5];

    /// <summary>How far a string is out of tune, in half tones.</summary>
    public double[] Off { get; } = new double[Strings];

    public string Chord { get; set; } = "";

    public int[] Frets =>
    [
        .. Enumerable.Range(0, Strings).Select(@string =>
            Presses.Max(press => press is { } held && @string >= held.First && @string <= held.Last ? held.Fret : 0)),
    ];

    /// <summary>The strings of a press by their names, and a fret.</summary>
    public Press Place(string strings, int fret) => new(Names.IndexOf(strings[0]), Names.IndexOf(strings[^1]), fret);

    /// <summary>Where the fingers are for a chord. One that holds most strings lies over all of them.</summary>
    public IEnumerable<(int Finger, Press Press)> Shape(string chord)
    {
        var shape = tuning.Shape(ChordName.Parse(chord));
        foreach (var held in Enumerable.Range(0, Strings).Where(i => shape.Finger(i) > 0).GroupBy(shape.Finger))
        {
            yield return (held.Key, held.Count() > 2
                ? new(0, Strings - 1, shape.Fret(held.First()))
                : new(held.First(), held.Last(), shape.Fret(held.First())));
        }
    }

    public void Take(string chord)
    {
        Chord = chord;
        Array.Clear(Presses);
        foreach (var (finger, press) in Shape(chord))
            Presses[finger] = press;
    }

    public void Pluck(int @string, double second)
    {
        _sound.Pluck(@string, second, new(tuning.Strings[@string] + Frets[@string] + Off[@string])
        {
            Brightness = 2600, Seconds = 3, Strength = 0.9,
        });
        _struck.Add((@string, second, 1));
    }

    /// <summary>One string after the other; the time that it takes.</summary>
    public double PluckAll(double second)
    {
        for (var i = 0; i < Strings; i++)
            Pluck(i, second + i * BetweenStrings);
        return Strings * BetweenStrings + 1;
    }

    /// <summary>Strokes with the same seed sound alike, so a round may follow another without a gap.</summary>
    public void Strum(double second, StrokeKind kind, double strength, int seed)
    {
        _sound.Strum([.. tuning.Strings.Zip(Frets, static (open, fret) => open + fret)], second, kind, strength, seed);
        for (var i = 0; i < Strings; i++)
            _struck.Add((i, second, kind == StrokeKind.Muted ? 0 : (float)Math.Min(1, 0.3 + 0.7 * strength)));
    }

    /// <summary>How wide each string swings, in a few steps: so most pictures resemble the one before.</summary>
    public Vector4 Ringing(double second)
    {
        Vector4 ringing = default;
        for (var i = 0; i < Strings; i++)
        {
            var (_, since, strength) =
                _struck.LastOrDefault(struck => struck.String == i && struck.Second <= second + 0.01);
            var swing = strength * Math.Exp((since - second) / Fading);
            ringing[i] = swing < Softest ? 0 : MathF.Ceiling((float)swing * Widths) / Widths;
        }

        return ringing;
    }

    /// <summary>One that is cut off continues elsewhere.</summary>
    public float[] Sound(double seconds, bool isCut = false) =>
        Room.Parlour.Mono(_sound.Sound(seconds), 0.12).Level(0.22).FadeOut(isCut ? 0 : 0.4);
}

/// <summary>A finger on one string or flat over several.</summary>
internal readonly record struct Press(int First, int Last, int Fret);
