namespace MusicXml.Domain;

/// <summary>A bar of a score.</summary>
public sealed class Measure
{
    /// <summary>The width, or -1 if none is given.</summary>
    public decimal Width { get; set; } = -1;

    public int Tempo { get; set; } = 100;

    public string? Strum { get; set; }

    public List<MeasureElement> MeasureElements { get; set; } = [];

    public MeasureAttributes? Attributes { get; set; }
}

public sealed class MeasureAttributes
{
    /// <summary>The number of divisions per quarter note.</summary>
    public int Divisions { get; set; }

    public Key? Key { get; set; }

    public Time? Time { get; set; }

    public Clef? Clef { get; set; }
}

public sealed class Key
{
    public int Fifths { get; set; }

    public string Mode { get; set; } = "";
}

public sealed class Time
{
    public int Beats { get; set; } = 4;

    public int Type { get; set; } = 4;

    public TimeSymbol Symbol { get; set; }
}

public enum TimeSymbol
{
    Normal,
    Common,
    Cut,
    SingleNumber,
}

public sealed class Clef
{
    public int Line { get; set; }

    public string Sign { get; set; } = "";
}

public enum MeasureElementType
{
    Note,
    Backup,
    Forward,
    Harmony,
}

/// <summary>An element of a measure. `Element` is a `Note`, `Backup`, `Forward` or `Harmony`, depending on the
/// type.</summary>
public sealed class MeasureElement
{
    public MeasureElementType Type { get; set; }

    public object? Element { get; set; }
}

/// <summary>Goes back in time, where another voice begins.</summary>
public sealed class Backup
{
    public int Duration { get; set; }
}

/// <summary>Goes forward in time, where a voice has no notes.</summary>
public sealed class Forward
{
    public int Duration { get; set; }
}
