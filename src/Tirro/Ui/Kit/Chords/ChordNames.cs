using System.Text.RegularExpressions;

namespace Tirro.UI;

/// <summary>Converts chord names for display and for speech.</summary>
internal static class ChordNames
{
    /// <summary>The suffixes of chord names, in the order in which they are offered, with their spoken names.</summary>
    private static readonly (string Suffix, string Spoken)[] ChordTypes =
    [
        ("", "major"), ("m", "minor"), ("6", "sixth"), ("7", "seventh"), ("m6", "minor sixth"), ("m7", "minor seventh"),
        ("maj7", "major seventh"), ("dim", "diminished"), ("dim7", "diminished seventh"),
        ("m7b5", "half-diminished"), ("aug", "augmented"), ("aug7", "augmented seventh"), ("sus2", "suspended second"),
        ("sus4", "suspended fourth"), ("7sus4", "seventh suspended"), ("add9", "added ninth"),
        ("7b5", "seventh flat five"),
    ];

    /// <summary>The spoken types, with the longest first, so that "minor seventh" isn't taken for "minor".</summary>
    private static readonly string SpokenTypes =
        string.Join('|', ChordTypes.Select(static type => type.Spoken).OrderByDescending(static name => name.Length));

    /// <summary>Matches the spoken name of a chord. After "flat" or "sharp", "major" may be missing.</summary>
    private static readonly Regex SpokenName = new(
        $@"\b([A-G]) ?([#b\u266d\u266f]|flat|sharp)?(?: ({SpokenTypes})|(?<=flat|sharp))\b",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    public static IEnumerable<string> Suffixes => ChordTypes.Select(static type => type.Suffix);

    /// <summary>The root of a chord; C for an empty name.</summary>
    public static string GetRoot(string? chord) =>
        string.IsNullOrEmpty(chord) ? "C" : chord.Length > 1 && (chord[1] is '#' or 'b') ? chord[..2] : chord[..1];

    /// <summary>The spoken type of a chord, such as "minor". It is empty if the type isn't offered.</summary>
    public static string GetSpokenType(string chord) =>
        ChordTypes.FirstOrDefault(type => GetRoot(chord) + type.Suffix == chord).Spoken ?? "";

    /// <summary>Replaces # and b by the signs of printed music.</summary>
    public static string GetPrintedName(string chord) => chord.Replace('#', '\u266f').Replace('b', '\u266d');

    /// <summary>The spoken name, or the printed one of a chord whose type isn't offered.</summary>
    public static string GetReadableName(string chord) =>
        GetSpokenType(chord).Length > 0 ? GetSpokenName(chord) : GetPrintedName(chord);

    /// <summary>The spoken name, such as "A minor seventh".</summary>
    public static string GetSpokenName(string chord) => $"{GetPrintedName(GetRoot(chord))} {GetSpokenType(chord)}";

    /// <summary>Replaces spoken names in a text by written ones: "a minor" by "Am".</summary>
    public static string WriteSpokenNames(string text) => SpokenName.Replace(text, static name =>
    {
        var accidental = name.Groups[2].Value.ToLowerInvariant() switch
        {
            "b" or "flat" or "\u266d" => "b",
            "#" or "sharp" or "\u266f" => "#",
            _ => "",
        };
        var type = ChordTypes.FirstOrDefault(
            type => type.Spoken.Equals(name.Groups[3].Value, StringComparison.OrdinalIgnoreCase));
        return name.Groups[1].Value.ToUpperInvariant() + accidental + type.Suffix;
    });
}
