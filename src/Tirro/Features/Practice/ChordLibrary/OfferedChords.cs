using Orvo.Music.Instrument;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The chords that the chord library offers, by their names.</summary>
internal static class OfferedChords
{
    public static IReadOnlyList<string> Beginner { get; } =
    [
        "C", "Cm", "C7", "D", "Dm", "D7", "E", "Em", "E7", "F", "Fm", "F7", "G", "Gm", "G7", "A", "Am", "A7", "B", "Bm",
        "B7",
    ];

    /// <summary>The names of each root. The first one is used when the root is selected.</summary>
    public static IReadOnlyList<IReadOnlyList<string>> Roots { get; } =
    [
        ["C"], ["C#", "Db"], ["D"], ["Eb", "D#"], ["E"], ["F"], ["F#", "Gb"], ["G"], ["Ab", "G#"], ["A"], ["Bb", "A#"],
        ["B"],
    ];

    /// <summary>Returns all types of chords on a root, such as "C", "Cm" and "C7" for "C".</summary>
    public static IReadOnlyList<string> OfRoot(string root) =>
        [.. ChordNames.Suffixes.Select(suffix => root + suffix)];

    /// <summary>Describes how many fingers a chord takes.</summary>
    public static string DescribeFingers(IFretboardFingering table, string chord)
    {
        var count = CountFingers(table, chord);
        return count switch
        {
            0 => "No finger at all. Just strum.",
            _ when count < GetFingers(table, chord).Count() => "Lay one finger flat.",
            1 => "One finger. Easy to love.",
            2 => "Two fingers will do.",
            3 => "Three fingers. Take your time.",
            _ => "One finger for each string.",
        };
    }

    /// <summary>Counts the fingers that press strings. One that presses several strings counts once.</summary>
    public static int CountFingers(IFretboardFingering table, string chord) =>
        GetFingers(table, chord).Distinct().Count();

    private static IEnumerable<int> GetFingers(IFretboardFingering table, string chord) =>
        Enumerable.Range(0, table.StringCount).Select(i => table.FingerOnStringForChord(chord, i))
            .Where(static finger => finger > 0);
}
