namespace Orvo.Music.Instrument;

public static class FingeringExtension
{
    /// <summary>Returns the pitches of a chord when all its strings are strummed.</summary>
    public static IEnumerable<int> PitchesOf(this IFretboardFingering table, string chord) =>
        Enumerable.Range(0, table.StringCount)
            .Select(s => (String: s, Fret: table.FretOnStringForChord(chord, s)))
            .Where(static played => played.Fret >= 0)
            .Select(played => table.PitchForFretOnString(played.String, played.Fret));

    /// <summary>Keeps only the chords that the instrument can play, and drops groups without any. Links can contain any
    /// text as a chord.</summary>
    public static IReadOnlyList<IReadOnlyList<string>> Playable(
        this IStringInstrumentDefinition table, IEnumerable<IReadOnlyList<string>> groups)
    {
        var known = table.Chords.Where(chord => table.PitchesOf(chord).Any()).ToHashSet();
        return
            [.. groups.Select(group => group.Where(known.Contains).ToArray()).Where(static group => group.Length > 0)];
    }
}
