namespace MusicXml.Domain;

/// <summary>A bar of a score, which MusicXML calls a measure.</summary>
public sealed class Measure
{
    /// <summary>The width on paper, or -1 if none is given.</summary>
    public decimal Width { get; set; } = -1;

    /// <summary>Beats per minute.</summary>
    public int Tempo { get; set; } = 100;

    public string? Strum { get; set; }

    public List<MeasureElement> MeasureElements { get; set; } = [];

    public MeasureAttributes? Attributes { get; set; }
}

/// <summary>What changes at the beginning of a bar, and holds for the following ones too.</summary>
public sealed class MeasureAttributes
{
    /// <summary>The number of divisions per quarter note.</summary>
    public int Divisions { get; set; }

    public Key? Key { get; set; }

    public Time? Time { get; set; }

    public Clef? Clef { get; set; }
}

/// <summary>A key signature as MusicXML has it: the number of sharps or, below zero, of flats.</summary>
public sealed class Key
{
    public int Fifths { get; set; }

    public string Mode { get; set; } = "";
}

/// <summary>A time signature, such as 3/4 with 3 beats of type 4.</summary>
public sealed class Time
{
    public int Beats { get; set; } = 4;

    public int Type { get; set; } = 4;

    public TimeSymbol Symbol { get; set; }
}

/// <summary>How a time signature is written: as two numbers, with a sign for 4/4 or 2/2, or as its first
/// number.</summary>
public enum TimeSymbol
{
    Normal,
    Common,
    Cut,
    SingleNumber,
}

/// <summary>A clef, by its letter and the line on which it stands, counted from the bottom.</summary>
public sealed class Clef
{
    public int Line { get; set; }

    public string Sign { get; set; } = "";
}

/// <summary>The kinds of elements that a <see cref="MeasureElement"/> can contain.</summary>
public enum MeasureElementType
{
    Note,
    Backup,
    Forward,
    Harmony,
}

/// <summary>An element of a bar: a note, a chord, or a jump in time to another voice. The type names the class of the
/// element.</summary>
public sealed class MeasureElement
{
    public MeasureElementType Type { get; set; }

    public object? Element { get; set; }
}

/// <summary>Goes back in time by a number of divisions, so that the next notes belong to another voice.</summary>
public sealed class Backup
{
    public int Duration { get; set; }
}

/// <summary>Goes forward in time by a number of divisions, where a voice has no notes.</summary>
public sealed class Forward
{
    public int Duration { get; set; }
}
