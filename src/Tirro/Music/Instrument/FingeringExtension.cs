namespace Orvo.Music.Instrument;

public static class FingeringExtension
{
    /// <summary>The notes that sound when a hand strikes all strings of a chord that the table has.</summary>
    public static IEnumerable<int> PitchesOf(this IFretboardFingering table, string chord) =>
        Enumerable.Range(0, table.StringCount)
            .Select(s => (String: s, Fret: table.FretOnStringForChord(chord, s)))
            .Where(static played => played.Fret >= 0)
            .Select(played => table.PitchForFretOnString(played.String, played.Fret));

    /// <summary>Links may name anything. What the instrument can't play is left out.</summary>
    public static IReadOnlyList<IReadOnlyList<string>> Playable(
        this IStringInstrumentDefinition table, IEnumerable<IReadOnlyList<string>> groups)
    {
        var known = table.Chords.Where(chord => table.PitchesOf(chord).Any()).ToHashSet();
        return
            [.. groups.Select(group => group.Where(known.Contains).ToArray()).Where(static group => group.Length > 0)];
    }
}
