namespace ContentBuilder.Strings;

/// One string, pulled aside and let go.
internal readonly record struct Pluck(double Note)
{
    /// In seconds, unless it is stopped earlier.
    public double Seconds { get; init; } = 2.5;

    /// How far the string was pulled; 1 is a firm stroke.
    public double Strength { get; init; } = 1;

    /// Where along the string, from the bridge (0) to its middle (0.5).
    public double Position { get; init; } = 0.24;

    /// The highest overtone that the finger leaves whole, in hertz: a fleshy thumb 1500, a nail 5000.
    public double Brightness { get; init; } = 2600;

    /// How much faster than a free string it fades; a resting palm makes this 20 and more.
    public double Damping { get; init; } = 1;

    /// How loud the skin is on the string before it lets go, against the string.
    public double Scrape { get; init; } = 0.05;

    /// Tells two strokes of the same kind apart.
    public int Seed { get; init; }
}
