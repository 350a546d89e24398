namespace ContentBuilder.Chords;

/// <summary>Four open strings, the one nearest to the player's chin first, and how far they are above G C E
/// A.</summary>
internal sealed record Tuning(string Name, int[] Strings, int Above)
{
    public static Tuning Standard { get; } = new("standard", [67, 60, 64, 69], 0);

    public static Tuning[] All { get; } =
    [
        Standard, new("low-g", [55, 60, 64, 69], 0), new("d", [69, 62, 66, 71], 2),
        new("baritone", [50, 55, 59, 64], -5),
    ];

    public ChordShape Shape(ChordName chord) => ChordShapes.Find(chord.Pitch - Above, chord.Type);

    /// <summary>The notes of a chord in the order of the strings.</summary>
    public int[] Notes(ChordName chord)
    {
        var shape = Shape(chord);
        return [.. Strings.Select((open, i) => open + shape.Fret(i))];
    }
}
