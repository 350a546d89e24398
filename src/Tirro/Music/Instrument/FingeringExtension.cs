namespace Orvo.Music.Instrument;

public static class FingeringExtension
{
    /// <summary>The notes that sound when a hand strikes all strings of a chord that the table has.</summary>
    public static IEnumerable<int> PitchesOf(this IFretboardFingering table, string chord) =>
        Enumerable.Range(0, table.StringCount)
            .Select(s => (String: s, Fret: table.FretOnStringForChord(chord, s)))
            .Where(static played => played.Fret >= 0)
            .Select(played => table.PitchForFretOnString(played.String, played.Fret));
}
