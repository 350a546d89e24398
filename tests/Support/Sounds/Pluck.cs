namespace Support.Sounds;

/// <summary>Describes a string, and how it is plucked.</summary>
internal sealed record Pluck
{
    public required double Note { get; init; }
    public double Seconds { get; init; } = 2;

    /// <summary>Where along the string the finger plucks, from 0 to 1.</summary>
    public double Position { get; init; } = 0.23;

    /// <summary>The string's inharmonicity: how far its stiffness raises the overtones.</summary>
    public double Stiffness { get; init; } = 4e-5;

    /// <summary>The share of the fundamental that the body and the microphone let through.</summary>
    public double Fundamental { get; init; } = 1;

    /// <summary>Seconds until the fundamental has lost 60 dB.</summary>
    public double Ring { get; init; } = 4;

    /// <summary>From a soft fingertip, near 0, to a hard nail, 1.</summary>
    public double Hardness { get; init; } = 0.4;

    /// <summary>How loud the body thumps when the finger leaves the string.</summary>
    public double Thump { get; init; }

    public int Seed { get; init; } = 1;

    public double Frequency => Sound.Frequency(Note);
}
