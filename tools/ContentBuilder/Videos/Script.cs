namespace ContentBuilder.Videos;

/// <summary>The script of a video: its captions, line by line, each with what is seen and heard meanwhile.</summary>
internal sealed record Script(string Id, Line[] Lines)
{
    /// <summary>The tempo of all loops, in beats per minute.</summary>
    public const int LoopTempo = 80;

    /// <summary>Whether the video is a loop. It has only one line, and no pauses before and after it.</summary>
    public bool IsLoop { get; init; }

    /// <summary>Whether a stroke past the strings is called a miss. The scripts before the one that explains the word
    /// don't use it.</summary>
    public bool TellsOfMisses { get; init; }

    /// <summary>Whether the video is for the baritone. The ids of these begin with "b".</summary>
    public bool IsBaritone => Id[0] == 'b';

    /// <summary>Returns everything that changes the video.</summary>
    public override string ToString() =>
        $"{Id}{(TellsOfMisses ? " misses" : "")}\n{string.Join('\n', Lines.Select(static line => line.ToString()))}";

    /// <summary>Reads all scripts. Each begins with the number of its lesson, and ends with an empty line.</summary>
    public static IEnumerable<Script> ReadAll(string text) =>
        text.ReplaceLineEndings("\n").Split("\n\n", StringSplitOptions.RemoveEmptyEntries).Select(static part =>
        {
            var rows = part.Split('\n', StringSplitOptions.RemoveEmptyEntries);
            return new Script(rows[0].ToLowerInvariant().Replace('.', '-'), [.. rows.Skip(1).Select(Line.Read)]);
        });
}

/// <summary>A caption, and the cues that are played meanwhile.</summary>
internal sealed record Line(string Caption, string[] Cues)
{
    public static Line Read(string row)
    {
        var parts = row.Split('|');
        return new(parts[0], parts[1].Split(' '));
    }

    public override string ToString() => $"{Caption}|{string.Join(' ', Cues)}";

    /// <summary>The minimum time for the line, in which one can read the caption and look at the picture.</summary>
    public double Seconds => 2 + Caption.Length / 12.0;
}
