namespace ContentBuilder.Strings;

/// <summary>One string, pulled aside and let go.</summary>
internal readonly record struct Pluck(double Note)
{
    /// <summary>In seconds, unless it is stopped earlier.</summary>
    public double Seconds { get; init; } = 2.5;

    /// <summary>How far the string was pulled; 1 is a firm stroke.</summary>
    public double Strength { get; init; } = 1;

    /// <summary>Where along the string, from the bridge (0) to its middle (0.5).</summary>
    public double Position { get; init; } = 0.24;

    /// <summary>The highest overtone that the finger leaves whole, in hertz: a fleshy thumb 1500, a nail
    /// 5000.</summary>
    public double Brightness { get; init; } = 2600;

    /// <summary>How much faster than a free string it fades; a resting palm makes this 20 and more.</summary>
    public double Damping { get; init; } = 1;

    /// <summary>How loud the skin is on the string before it lets go, against the string.</summary>
    public double Scrape { get; init; } = 0.05;

    /// <summary>Tells two strokes of the same kind apart.</summary>
    public int Seed { get; init; }
}
