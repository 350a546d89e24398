using Orvo.Music.Instrument;

namespace Tirro.Practice;

/// Which chords there are, and what they are called.
internal static class ChordNames
{
    /// What follows the root, and how it is said. In the order in which the chords are offered.
    private static readonly (string Suffix, string Spoken)[] Types =
    [
        ("", "major"), ("m", "minor"), ("6", "sixth"), ("7", "seventh"), ("m6", "minor sixth"), ("m7", "minor seventh"),
        ("maj7", "major seventh"), ("dim", "diminished"), ("dim7", "diminished seventh"),
        ("m7b5", "half-diminished"), ("aug", "augmented"), ("aug7", "augmented seventh"), ("sus2", "suspended second"),
        ("sus4", "suspended fourth"), ("7sus4", "seventh suspended"), ("add9", "added ninth"),
        ("7b5", "seventh flat five"),
    ];

    public static IReadOnlyList<string> Beginner { get; } =
    [
        "C", "Cm", "C7", "D", "Dm", "D7", "E", "Em", "E7", "F", "Fm", "F7", "G", "Gm", "G7", "A", "Am", "A7", "B", "Bm",
        "B7",
    ];

    /// The first of each is the one that is chosen.
    public static IReadOnlyList<IReadOnlyList<string>> Roots { get; } =
    [
        ["C"], ["C#", "Db"], ["D"], ["Eb", "D#"], ["E"], ["F"], ["F#", "Gb"], ["G"], ["Ab", "G#"], ["A"], ["Bb", "A#"],
        ["B"],
    ];

    public static IReadOnlyList<string> OfRoot(string root) => [.. Types.Select(type => root + type.Suffix)];

    /// A page without a chord begins with C.
    public static string RootOf(string? chord) =>
        string.IsNullOrEmpty(chord) ? "C" : chord.Length > 1 && chord[1] is '#' or 'b' ? chord[..2] : chord[..1];

    /// As "minor"; nothing for a chord that isn't offered.
    public static string TypeOf(string chord) =>
        Types.FirstOrDefault(type => type.Suffix == chord[RootOf(chord).Length..]).Spoken ?? "";

    /// With the signs of a printed score.
    public static string Printed(string chord)
    {
        var root = RootOf(chord);
        return root.Replace('#', '\u266f').Replace('b', '\u266d') + chord[root.Length..];
    }

    /// A few words about what the hand has to do.
    public static string Advice(IFretboardFingering table, string chord)
    {
        var fingers = Enumerable.Range(0, table.StringCount).Select(i => table.FingerOnStringForChord(chord, i))
            .Where(static finger => finger > 0).ToArray();
        var count = fingers.Distinct().Count();
        return count switch
        {
            0 => "No finger at all. Just strum.",
            _ when count < fingers.Length => "Lay one finger flat.",
            1 => "One finger. Easy to love.",
            2 => "Two fingers will do.",
            3 => "Three fingers. Take your time.",
            _ => "One finger for each string.",
        };
    }
}
