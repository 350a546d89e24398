namespace Tirro.UI;

/// How the names of chords are written and said.
internal static class ChordNames
{
    /// What follows the root, in the order in which chords are offered, and how it is said.
    private static readonly (string Suffix, string Spoken)[] Types =
    [
        ("", "major"), ("m", "minor"), ("6", "sixth"), ("7", "seventh"), ("m6", "minor sixth"), ("m7", "minor seventh"),
        ("maj7", "major seventh"), ("dim", "diminished"), ("dim7", "diminished seventh"),
        ("m7b5", "half-diminished"), ("aug", "augmented"), ("aug7", "augmented seventh"), ("sus2", "suspended second"),
        ("sus4", "suspended fourth"), ("7sus4", "seventh suspended"), ("add9", "added ninth"),
        ("7b5", "seventh flat five"),
    ];

    public static IEnumerable<string> Suffixes => Types.Select(static type => type.Suffix);

    /// Where there is no chord it is C.
    public static string RootOf(string? chord) =>
        string.IsNullOrEmpty(chord) ? "C" : chord.Length > 1 && chord[1] is '#' or 'b' ? chord[..2] : chord[..1];

    /// As "minor"; nothing for a type that isn't offered.
    public static string TypeOf(string chord) =>
        Types.FirstOrDefault(type => RootOf(chord) + type.Suffix == chord).Spoken ?? "";

    /// With the signs of a printed score.
    public static string Printed(string chord)
    {
        if (chord.Length == 0)
            return "";
        var root = RootOf(chord);
        return root.Replace('#', '\u266f').Replace('b', '\u266d') + chord[root.Length..];
    }

    /// As one says it, unless that takes long.
    public static string Spell(string chord)
    {
        var root = RootOf(chord);
        return chord[root.Length..] is "" or "m" or "dim" or "aug" ? Say(chord) : Printed(chord);
    }

    /// As "A minor seventh".
    public static string Say(string chord) => $"{Printed(RootOf(chord))} {TypeOf(chord)}";
}
