namespace ContentBuilder.Videos;

/// <summary>A video as it is written down: what is said, line by line, and what is seen and heard meanwhile.</summary>
internal sealed record Script(string Id, Line[] Lines)
{
    /// <summary>Beats a minute of every loop.</summary>
    public const int LoopTempo = 80;

    /// <summary>It continues and on, so nothing stands before or after its one line.</summary>
    public bool IsLoop { get; init; }

    /// <summary>A stroke that misses the strings is called so from the lesson on that tells of it.</summary>
    public bool TellsOfMisses { get; init; }

    /// <summary>Those for the baritone begin with its letter.</summary>
    public bool IsBaritone => Id[0] == 'b';

    /// <summary>All that it is made of.</summary>
    public override string ToString() =>
        $"{Id}{(TellsOfMisses ? " misses" : "")}\n{string.Join('\n', Lines.Select(static line => line.ToString()))}";

    /// <summary>Each begins with the number of its lesson; an empty line ends it.</summary>
    public static IEnumerable<Script> ReadAll(string text) =>
        text.ReplaceLineEndings("\n").Split("\n\n", StringSplitOptions.RemoveEmptyEntries).Select(static part =>
        {
            var rows = part.Split('\n', StringSplitOptions.RemoveEmptyEntries);
            return new Script(rows[0].ToLowerInvariant().Replace('.', '-'), [.. rows.Skip(1).Select(Line.Read)]);
        });
}

/// <summary>What the learner reads, and the cues that it stands for.</summary>
internal sealed record Line(string Caption, string[] Cues)
{
    public static Line Read(string row)
    {
        var parts = row.Split('|');
        return new(parts[0], parts[1].Split(' '));
    }

    public override string ToString() => $"{Caption}|{string.Join(' ', Cues)}";

    /// <summary>Time enough to read it and to look.</summary>
    public double Seconds => 2 + Caption.Length / 12.0;
}
