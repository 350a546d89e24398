namespace Tirro.UI;

/// <summary>How the names of chords are written and said.</summary>
internal static class ChordNames
{
    /// <summary>What follows the root, in the order in which chords are offered, and how it is said.</summary>
    private static readonly (string Suffix, string Spoken)[] Types =
    [
        ("", "major"), ("m", "minor"), ("6", "sixth"), ("7", "seventh"), ("m6", "minor sixth"), ("m7", "minor seventh"),
        ("maj7", "major seventh"), ("dim", "diminished"), ("dim7", "diminished seventh"),
        ("m7b5", "half-diminished"), ("aug", "augmented"), ("aug7", "augmented seventh"), ("sus2", "suspended second"),
        ("sus4", "suspended fourth"), ("7sus4", "seventh suspended"), ("add9", "added ninth"),
        ("7b5", "seventh flat five"),
    ];

    public static IEnumerable<string> Suffixes => Types.Select(static type => type.Suffix);

    /// <summary>Where there is no chord it is C.</summary>
    public static string RootOf(string? chord) =>
        string.IsNullOrEmpty(chord) ? "C" : chord.Length > 1 && chord[1] is '#' or 'b' ? chord[..2] : chord[..1];

    /// <summary>As "minor"; nothing for a type that isn't offered.</summary>
    public static string TypeOf(string chord) =>
        Types.FirstOrDefault(type => RootOf(chord) + type.Suffix == chord).Spoken ?? "";

    /// <summary>With the signs of a printed score.</summary>
    public static string Printed(string chord)
    {
        if (chord.Length == 0)
            return "";
        var root = RootOf(chord);
        return root.Replace('#', '\u266f').Replace('b', '\u266d') + chord[root.Length..];
    }

    /// <summary>As one says it, unless that takes long.</summary>
    public static string Spell(string chord)
    {
        var root = RootOf(chord);
        return chord[root.Length..] is "" or "m" or "dim" or "aug" ? Say(chord) : Printed(chord);
    }

    /// <summary>As "A minor seventh".</summary>
    public static string Say(string chord) => $"{Printed(RootOf(chord))} {TypeOf(chord)}";
}
