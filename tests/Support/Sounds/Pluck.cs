namespace Support.Sounds;

/// <summary>Describes a string, and how it is plucked.</summary>
internal sealed record Pluck
{
    public required double Note { get; init; }
    public double Seconds { get; init; } = 2;

    /// <summary>The position at which the string is plucked, from 0 to 1.</summary>
    public double Position { get; init; } = 0.23;

    /// <summary>The string's inharmonicity: how far its stiffness raises the overtones.</summary>
    public double Stiffness { get; init; } = 4e-5;

    /// <summary>The relative level of the fundamental after the body and the microphone.</summary>
    public double Fundamental { get; init; } = 1;

    /// <summary>The seconds in which the fundamental loses 60 dB.</summary>
    public double Ring { get; init; } = 4;

    /// <summary>The hardness of the finger, from 0 for a soft fingertip to 1 for a nail.</summary>
    public double Hardness { get; init; } = 0.4;

    /// <summary>The level of the body's thump when the string is released.</summary>
    public double Thump { get; init; }

    public int Seed { get; init; } = 1;

    public double Frequency => Sound.Frequency(Note);
}
