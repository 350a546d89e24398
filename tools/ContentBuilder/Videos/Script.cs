namespace ContentBuilder.Videos;

/// A video as it is written down: what is said, line by line, and what is seen and heard meanwhile.
internal sealed record Script(string Id, Line[] Lines)
{
    /// Beats a minute of every loop.
    public const int LoopTempo = 80;

    /// It goes on and on, so nothing stands before or after its one line.
    public bool IsLoop { get; init; }

    /// Those for the baritone begin with its letter.
    public bool IsBaritone => Id[0] == 'b';

    /// All that it is made of.
    public override string ToString() => $"{Id}\n{string.Join('\n', Lines.Select(static line => line.ToString()))}";

    /// Each begins with the number of its lesson; an empty line ends it.
    public static IEnumerable<Script> ReadAll(string text) =>
        text.ReplaceLineEndings("\n").Split("\n\n", StringSplitOptions.RemoveEmptyEntries).Select(static part =>
        {
            var rows = part.Split('\n', StringSplitOptions.RemoveEmptyEntries);
            return new Script(rows[0].ToLowerInvariant().Replace('.', '-'), [.. rows.Skip(1).Select(Line.Read)]);
        });
}

/// What the learner reads, and the cues that it stands for.
internal sealed record Line(string Caption, string[] Cues)
{
    public static Line Read(string row)
    {
        var parts = row.Split('|');
        return new(parts[0], parts[1].Split(' '));
    }

    public override string ToString() => $"{Caption}|{string.Join(' ', Cues)}";

    /// Time enough to read it and to look.
    public double Seconds => 2 + Caption.Length / 12.0;
}
