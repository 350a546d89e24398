namespace Cairnel.Analysis;

/// What was measured of a string that sounds.
internal readonly record struct Reading
{
    public const double UsualStiffness = 4e-5;

    /// Of the lowest partial, in hertz.
    public double Frequency { get; init; }

    /// How far the upper partials lie above the multiples of the lowest, for each n² - 1.
    public double Stiffness { get; init; }

    /// Cents by which the pitch moved from the first half of the look to the second.
    public double Drift { get; init; }

    /// The power at the end of the look against that at its beginning.
    public double Growth { get; init; }

    /// 2 or 3 if nothing but every second or third partial sounds, else 1.
    public int Multiple { get; init; }

    /// Seconds looked at.
    public double Length { get; init; }

    /// Seconds since the string was struck, as far as the look could reach.
    public double Age { get; init; }

    /// The power of the string.
    public double Power { get; init; }

    /// The power of all that was heard with it.
    public double Total { get; init; }

    public double Share => Total > 0 ? Math.Min(1, Power / Total) : 0;

    public double Note => 69 + 12 * Math.Log2(Frequency / 440);

    /// The frequency of partial n, counted from 1.
    public double Partial(int n) => n * Frequency * (1 + Stiffness * (n * n - 1) / 2);

    /// Whether two frequencies are less than half a semitone apart.
    public static bool AreNear(double one, double other) => Math.Abs(Math.Log2(one / other)) < 0.04;
}
