using Orvo.Music.Instrument;

namespace Figures;

/// <summary>An instrument in one tuning, with the shapes that the application teaches for it.</summary>
internal sealed class Ukulele
{
    private readonly StringInstrumentDefinition _shapes = new();

    public Ukulele(string tuning) =>
        _shapes.Init(File.ReadAllText(Path.Combine(Folders.Packaged, "music", $"chords-{tuning}.xml")));

    public int Lowest => Strings.Min();

    /// <summary>The first note that no longer counts.</summary>
    public int End => Strings.Max() + 7;

    private IEnumerable<int> Strings =>
        Enumerable.Range(0, _shapes.StringCount).Select(i => _shapes.PitchForFretOnString(i, 0));

    /// <summary>In the order in which a stroke from above meets the strings.</summary>
    public int[] Notes(string chord) => [.. _shapes.PitchesOf(chord).Reverse()];
}
