using System.Globalization;

namespace MusicXml.Domain;

/// <summary>The contents of a MusicXML file, as far as the application uses them.</summary>
public sealed class Score
{
    public string MovementTitle { get; set; } = "";

    public Identification? Identification { get; set; }

    public List<Part> Parts { get; set; } = [];

    /// <summary>The notes of the open strings, from string 1 on, or null if the MusicXML file names no
    /// tuning.</summary>
    public int[]? Tuning { get; set; }
}

/// <summary>Who has written the score, and who holds its rights.</summary>
public sealed class Identification
{
    public string Composer { get; set; } = "";

    public string Rights { get; set; } = "";

    public Encoding? Encoding { get; set; }
}

/// <summary>The program that wrote the MusicXML file, and when.</summary>
public sealed class Encoding
{
    public string Software { get; set; } = "";

    public string Description { get; set; } = "";

    public DateTime EncodingDate { get; set; }
}

/// <summary>The notes of one player, bar by bar.</summary>
public sealed class Part
{
    public string Id { get; set; } = "";

    public string Name { get; set; } = "";

    public List<Instrument> Instruments { get; set; } = [];

    public List<Measure> Measures { get; set; } = [];
}

/// <summary>The synthesiser settings of a part.</summary>
public sealed class Instrument
{
    public string Id { get; set; } = "";

    public string Name { get; set; } = "";

    public int Channel { get; set; }

    public int Program { get; set; }

    public int Key { get; set; }

    public float Volume { get; set; } = 0.8f;

    public float Pan { get; set; }

    public override string ToString() => string.Create(
        CultureInfo.InvariantCulture,
        $"[Instrument: Id={Id}, Name={Name}, Channel={Channel}, Program={Program}, Key={Key}, Volume={Volume}, "
        + $"Pan={Pan}]");
}
