namespace ContentBuilder.Chords;

/// <summary>A chord by its root and what follows it, such as F# and m7.</summary>
internal readonly record struct ChordName(string Root, string Type)
{
    /// <summary>Of the letters C to B, above C.</summary>
    private static readonly int[] Steps = [9, 11, 0, 2, 4, 5, 7];

    /// <summary>All ways to write a root.</summary>
    public static string[] Roots { get; } =
        [.. "ABCDEFG".SelectMany(static letter => new[] { $"{letter}b", $"{letter}", $"{letter}#" })];

    /// <summary>In half tones above C.</summary>
    public int Pitch => Steps[Root[0] - 'A'] + (Root.Length < 2 ? 0 : Root[1] == '#' ? 1 : -1);

    public static ChordName Parse(string name)
    {
        var root = name.Length > 1 && name[1] is '#' or 'b' ? 2 : 1;
        return new(name[..root], name[root..]);
    }

    public override string ToString() => Root + Type;
}
