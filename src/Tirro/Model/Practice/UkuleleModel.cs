using Orvo.Music.Instrument;

namespace Tirro.Model;

/// <summary>A tuning that the learner can choose, with the texts of its card.</summary>
public sealed record UkuleleTuning(
    TuningType tuningType, string title, string subtitle, IReadOnlyList<string> strings, string color);

/// <summary>An instrument and the tunings offered for it. Image and colours are names in the theme.</summary>
public sealed record UkuleleModel(
    string instrumentName, string description, IReadOnlyList<UkuleleTuning> ukuleleTunings, string image)
{
    public static UkuleleModel Ukulele { get; } = new(
        "Ukulele",
        "Chords and the tuner follow your tuning. The lessons are for G\u00A0C\u00A0E\u00A0A, and for the baritone.",
        [
            Tuning(TuningType.Standard, "Standard", "The usual one, with a high G", "c-chord", "G", "C", "E", "A"),
            Tuning(TuningType.LowG, "Low G", "The same with a deeper G string", "g-chord", "G", "C", "E", "A"),
            Tuning(TuningType.D, "D tuning", "A whole tone higher", "d-chord", "A", "D", "F#", "B"),
            Tuning(TuningType.Baritone, "Baritone", "For the largest ukulele", "b-chord", "D", "G", "B", "E"),
        ],
        "ukulele");

    /// <summary>The names of a tuning's strings, in the order of G C E A.</summary>
    public static IReadOnlyList<string> GetStrings(TuningType tuning) =>
        Ukulele.ukuleleTunings.First(offered => offered.tuningType == tuning).strings;

    /// <summary>Translates names of strings from standard tuning to another one.</summary>
    public static IReadOnlyList<string> TranslateStrings(IEnumerable<string> strings, TuningType tuning)
    {
        var names = GetStrings(TuningType.Standard).Zip(GetStrings(tuning)).ToDictionary();
        return [.. strings.Select(name => names[name])];
    }

    private static UkuleleTuning Tuning(
        TuningType type, string title, string subtitle, string colour, params string[] strings) =>
        new(type, title, subtitle, strings, colour);
}
