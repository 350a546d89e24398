using Modules.Audio.Tuner;

namespace Tirro.Model;

/// <summary>One tuning to choose from, as its card shows it.</summary>
public sealed record UkuleleTuning(
    TuningType tuningType, string title, string subtitle, IReadOnlyList<string> strings, string color);

/// <summary>An instrument and the tunings that are offered for it. Its picture and their colours are names of the house
/// style.</summary>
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

    /// <summary>The names of the strings, from the first peg on.</summary>
    public static IReadOnlyList<string> StringsOf(TuningType tuning) =>
        Ukulele.ukuleleTunings.First(offered => offered.tuningType == tuning).strings;

    /// <summary>Strings that are named as on most ukuleles, by the names that they have in this tuning.</summary>
    public static IReadOnlyList<string> Rename(IEnumerable<string> strings, TuningType tuning)
    {
        var names = StringsOf(TuningType.Standard).Zip(StringsOf(tuning)).ToDictionary();
        return [.. strings.Select(name => names[name])];
    }

    private static UkuleleTuning Tuning(
        TuningType type, string title, string subtitle, string colour, params string[] strings) =>
        new(type, title, subtitle, strings, colour);
}
