using Orvo.Music.Instrument;

namespace Figures;

/// <summary>A ukulele in one tuning, with the application's chord shapes.</summary>
internal sealed class Ukulele
{
    private readonly StringInstrumentDefinition _shapes = new();

    public Ukulele(string tuning) =>
        _shapes.Init(File.ReadAllText(Path.Combine(Folders.Packaged, "music", $"chords-{tuning}.xml")));

    public int LowestNote => Strings.Min();

    /// <summary>The end of the evaluated notes, exclusive.</summary>
    public int EndNote => Strings.Max() + 7;

    private IEnumerable<int> Strings =>
        Enumerable.Range(0, _shapes.StringCount).Select(i => _shapes.PitchForFretOnString(i, 0));

    /// <summary>The notes in the order of a down strum.</summary>
    public int[] Notes(string chord) => [.. _shapes.PitchesOf(chord).Reverse()];
}
