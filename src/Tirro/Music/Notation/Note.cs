namespace MusicXml.Domain;

/// <summary>A note of a score. Missing numbers are -1.</summary>
public sealed class Note
{
    /// <summary>Whether a note is tied to the next one, the one before, or both.</summary>
    public enum TieType
    {
        None,
        Start,
        Stop,
        Continue,
    }

    public string Type { get; set; } = "";

    public int Voice { get; set; } = -1;

    /// <summary>The duration in divisions.</summary>
    public int Duration { get; set; } = -1;

    public Lyric? Lyric { get; set; }

    public Pitch? Pitch { get; set; }

    public int Staff { get; set; } = -1;

    /// <summary>Whether the note is played together with the previous one.</summary>
    public bool IsChordTone { get; set; }

    public bool IsRest { get; set; }

    public TieType Tie { get; set; }

    public string? Instrument { get; set; }
}

public sealed class Pitch
{
    public int Alter { get; set; }

    public int Octave { get; set; }

    public char Step { get; set; }
}

public sealed class Lyric
{
    public Syllabic Syllabic { get; set; }

    public string? Text { get; set; }
}

/// <summary>The position of a syllable in its word.</summary>
public enum Syllabic
{
    None,
    Begin,
    Single,
    End,
    Middle,
}
