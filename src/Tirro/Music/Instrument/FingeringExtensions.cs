namespace Orvo.Music.Instrument;

/// <summary>Derives pitches and playable chords from the fingerings of an instrument.</summary>
public static class FingeringExtensions
{
    /// <summary>Returns the pitches of a chord when all its strings are strummed.</summary>
    public static IEnumerable<int> PitchesOf(this IFretboardFingering instrument, string chord) =>
        Enumerable.Range(0, instrument.StringCount)
            .Select(s => (String: s, Fret: instrument.FretOnStringForChord(chord, s)))
            .Where(static played => played.Fret >= 0)
            .Select(played => instrument.PitchForFretOnString(played.String, played.Fret));

    /// <summary>Keeps only the chords that the instrument can play, and drops groups without any. Links can contain any
    /// text as a chord.</summary>
    public static IReadOnlyList<IReadOnlyList<string>> SelectPlayable(
        this IStringInstrumentDefinition instrument, IEnumerable<IReadOnlyList<string>> groups)
    {
        var playable = instrument.Chords.Where(chord => instrument.PitchesOf(chord).Any()).ToHashSet();
        return
        [
            .. groups.Select(group => group.Where(playable.Contains).ToArray())
                .Where(static group => group.Length > 0),
        ];
    }
}
