using System.Numerics;
using ContentBuilder.Chords;
using ContentBuilder.Strings;

namespace ContentBuilder.Videos;

/// <summary>The ukulele of a video: where its strings are pressed down, and which of them ring. Both the pictures and
/// the sound depend on it.</summary>
internal sealed class Ukulele(Tuning tuning)
{
    public const int Strings = 4;

    /// <summary>The seconds between two strings that are plucked one after another.</summary>
    public const float SecondsBetweenStrings = 0.32f;

    /// <summary>The seconds in which the swing of a string falls to about a third.</summary>
    private const double FadingSeconds = 1.1;

    /// <summary>A string that swings less looks still.</summary>
    private const double MinVisibleSwing = 0.15;

    /// <summary>How many different widths of a swing are shown.</summary>
    private const int SwingSteps = 3;

    private readonly StringInstrument _sound = new(tuning == Tuning.Standard ? Body.Ukulele : Body.Baritone);
    private readonly List<(int String, double Second, float Strength)> _struck = [];

    public Tuning Tuning => tuning;

    /// <summary>The names of the strings. The first one is nearest to the player's chin.</summary>
    public string Names { get; } = tuning == Tuning.Standard ? "GCEA" : "DGBE";

    /// <summary>What each finger presses down, by its number; null if it rests.</summary>
    public Press?[] Presses { get; } = new Press?[5];

    /// <summary>How far a string is out of tune, in half tones.</summary>
    public double[] Detuning { get; } = new double[Strings];

    public string Chord { get; set; } = "";

    public int[] Frets =>
    [
        .. Enumerable.Range(0, Strings).Select(@string =>
            Presses.Max(press => press is { } held && @string >= held.First && @string <= held.Last ? held.Fret : 0)),
    ];

    /// <summary>Returns the press of a finger on strings that are given by name.</summary>
    public Press Place(string strings, int fret) => new(Names.IndexOf(strings[0]), Names.IndexOf(strings[^1]), fret);

    /// <summary>Returns where each finger is for a chord. One that holds more than two strings lies over all of
    /// them.</summary>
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

    public void Hold(string chord)
    {
        Chord = chord;
        Array.Clear(Presses);
        foreach (var (finger, press) in Shape(chord))
            Presses[finger] = press;
    }

    public void Pluck(int @string, double second)
    {
        _sound.Pluck(@string, second, new(tuning.Strings[@string] + Frets[@string] + Detuning[@string])
        {
            Brightness = 2600, Seconds = 3, Strength = 0.9,
        });
        _struck.Add((@string, second, 1));
    }

    /// <summary>Plucks one string after another. Returns the seconds until the last one has rung for a while.</summary>
    public double PluckAll(double second)
    {
        for (var i = 0; i < Strings; i++)
            Pluck(i, second + i * SecondsBetweenStrings);
        return Strings * SecondsBetweenStrings + 1;
    }

    /// <summary>Strums all strings. Strokes with the same seed sound the same, so that a loop has no audible
    /// seam.</summary>
    public void Strum(double second, StrokeKind kind, double strength, int seed)
    {
        _sound.Strum([.. tuning.Strings.Zip(Frets, static (open, fret) => open + fret)], second, kind, strength, seed);
        for (var i = 0; i < Strings; i++)
            _struck.Add((i, second, kind == StrokeKind.Muted ? 0 : (float)Math.Min(1, 0.3 + 0.7 * strength)));
    }

    /// <summary>Returns how wide each string swings, from 0 to 1. There are only a few steps, so that most pictures
    /// equal the one before.</summary>
    public Vector4 Ringing(double second)
    {
        Vector4 ringing = default;
        for (var i = 0; i < Strings; i++)
        {
            var (_, since, strength) =
                _struck.LastOrDefault(struck => struck.String == i && struck.Second <= second + 0.01);
            var swing = strength * Math.Exp((since - second) / FadingSeconds);
            ringing[i] = swing < MinVisibleSwing ? 0 : MathF.Ceiling((float)swing * SwingSteps) / SwingSteps;
        }

        return ringing;
    }

    /// <summary>Renders the sound. It fades out at the end, unless it is the part of a loop.</summary>
    public float[] Sound(double seconds, bool isCut = false) =>
        Room.Parlour.Mono(_sound.Sound(seconds), 0.12).Level(0.22).FadeOut(isCut ? 0 : 0.4);
}

/// <summary>A finger that presses down a string, or several neighbouring ones, in a fret.</summary>
internal readonly record struct Press(int First, int Last, int Fret);
