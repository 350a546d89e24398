namespace Support.Sounds;

/// How a string is plucked and what it is like.
internal sealed record Pluck
{
    public required double Note { get; init; }
    public double Seconds { get; init; } = 2;

    /// Where along the string the finger plucks, from 0 to 1.
    public double Position { get; init; } = 0.23;

    /// How far stiffness stretches the overtones.
    public double Stiffness { get; init; } = 4e-5;

    /// The share of the fundamental that the body and the microphone let through.
    public double Fundamental { get; init; } = 1;

    /// Seconds until the fundamental has lost 60 dB.
    public double Ring { get; init; } = 4;

    /// From a soft fingertip, near 0, to a hard nail, 1.
    public double Hardness { get; init; } = 0.4;

    /// How loud the body thumps when the finger leaves the string.
    public double Thump { get; init; }

    public int Seed { get; init; } = 1;

    public double Frequency => Sound.Frequency(Note);
}
