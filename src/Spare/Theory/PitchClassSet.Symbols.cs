/*
 * Turns chord symbols into sets of pitch classes. A regex splits the symbol, the quality picks a
 * stack of thirds, and the number decides how many notes of it are taken. Suspensions and then the
 * other changes edit that set relative to a root of 0. Afterwards it is rotated to the real root
 * and given its slash bass.
 */
using System.Text.RegularExpressions;

namespace Tamsil.Theory;

public readonly partial record struct PitchClassSet
{
    // The notes of chords that are built from thirds, in semitones above the root.
    public static readonly int[] MajorTertian = [0, 4, 7, 11];
    public static readonly int[] MinorTertian = [0, 3, 7, 10];
    public static readonly int[] DomTertian = [0, 4, 7, 10];
    public static readonly int[] DimTertian = [0, 3, 6, 9];
    public static readonly int[] AugTertian = [0, 4, 8, 12];
    /// <summary>
    /// These lie above the octave, so FromChromas reduces them to 2, 5 and 9.
    /// </summary>
    public static readonly int[] UpperTertian = [14, 17, 21];

    private const int MajorSixth = 9;

    /// <summary>Returns how many notes a chord with this number has, such as 4 for a seventh chord.</summary>
    public static int TertianIndex(string modifier) => modifier switch
    {
        "1" => 1,
        "3" => 2,
        "" or "5" or "6" => 3,
        "7" => 4,
        "9" => 5,
        "11" => 6,
        "13" => 7,
        _ => throw new ArgumentOutOfRangeException(nameof(modifier), modifier, null),
    };

    /// <summary>Parses a chord symbol such as "Am7", "C7b9" or "Dsus2". Returns its lowest note, which is the root
    /// unless the symbol names another bass, and its notes.</summary>
    public static (Note Root, PitchClassSet Set) FromChordSymbol(string chord)
    {
        var match = ChordRegex().Match(chord);
        if (!match.Success)
            throw new InvalidDataException($"Could not parse chord {chord}");
        int[] stack =
        [
            .. match.Groups["quality"].Value switch
            {
                "m" => MinorTertian, "maj" => MajorTertian, "aug" => AugTertian, "dim" => DimTertian, _ => DomTertian,
            },
            .. UpperTertian,
        ];
        var tertian = match.Groups["tertian"].Value;
        // C9 takes five entries, 0, 4, 7, 10 and 14, which gives the chromas 0, 2, 4, 7 and 10.
        var set = FromChromas(stack.Take(TertianIndex(tertian)));
        if (tertian == "6")
            set |= FromChromas(MajorSixth);
        // The third gives way to the second or the fourth, and a bare "sus" counts as "sus4".
        if (match.Groups["sus"] is { Success: true } suspended)
            set = set.Without(stack[1]) | FromChromas(suspended.Value == "sus2" ? 2 : 5);
        foreach (Capture change in match.Groups["add"].Captures)
            set = set.ApplyChange(change.Value, stack);
        var root = Note.FromString(match.Groups["note"].Value);
        set = set.Rotate(root.Number);
        if (match.Groups["slash"] is not { Success: true } slash)
            return (root, set);
        // The bass is an absolute note, so it is added after the rotation.
        var bass = Note.FromString(slash.Value[1..]);
        return (bass, set.AddNotes(bass));
    }

    private PitchClassSet ApplyChange(string text, int[] stack)
    {
        var change = ChangeRegex().Match(text);
        if (!change.Success)
            throw new InvalidDataException($"Cannot parse chord modifier {text}");
        // In "C7b9", the 9 leads to index 4 of the stack, 14 semitones. Then "b" removes chroma 2
        // and adds 13, which is chroma 1.
        var degree = stack[TertianIndex(change.Groups["number"].Value) - 1];
        return change.Groups["type"].Value switch
        {
            "#" => Without(degree) | FromChromas(degree + 1),
            "b" => Without(degree) | FromChromas(degree - 1),
            "non" or "omit" => Without(degree),
            _ => this | FromChromas(degree),
        };
    }

    private PitchClassSet Without(int step) => this & FromChromas(step).Invert();

    /// <summary>
    /// The order of the qualities matters: with "m" before "maj", "Cmaj7" would match as C minor
    /// and its rest would be dropped.
    /// </summary>
    [GeneratedRegex("(?<note>[a-gA-G][#b]?)(?<quality>maj|aug|dim|m)?(?<tertian>6|7|9|11|13)?(?<sus>sus[24]?)?"
        + "(?<add>(?<type>add|/|b|#|non|omit)(?<number>3|5|7|9|11|13))*(?<slash>/[a-gA-G][#b])?")]
    private static partial Regex ChordRegex();

    [GeneratedRegex("(?<type>[^1-9]+)(?<number>[1-9]+)")]
    private static partial Regex ChangeRegex();
}
