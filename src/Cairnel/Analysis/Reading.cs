namespace Cairnel.Analysis;

/// <summary>What was measured of a string that sounds.</summary>
internal readonly record struct Reading
{
    public const double UsualStiffness = 4e-5;

    /// <summary>Of the lowest partial, in hertz.</summary>
    public double Frequency { get; init; }

    /// <summary>How far the upper partials lie above the multiples of the lowest, for each n² - 1.</summary>
    public double Stiffness { get; init; }

    /// <summary>Cents by which the pitch moved from the first half of the look to the second.</summary>
    public double Drift { get; init; }

    /// <summary>The power at the end of the look against that at its beginning.</summary>
    public double Growth { get; init; }

    /// <summary>2 or 3 if nothing but every second or third partial sounds, else 1.</summary>
    public int Multiple { get; init; }

    /// <summary>Seconds looked at.</summary>
    public double Length { get; init; }

    /// <summary>Seconds since the string was struck, as far as the look could reach.</summary>
    public double Age { get; init; }

    /// <summary>The power of the string.</summary>
    public double Power { get; init; }

    /// <summary>The power of all that was heard with it.</summary>
    public double Total { get; init; }

    public double Share => Total > 0 ? Math.Min(1, Power / Total) : 0;

    public double Note => 69 + 12 * Math.Log2(Frequency / 440);

    /// <summary>The frequency of partial n, counted from 1.</summary>
    public double Partial(int n) => n * Frequency * (1 + Stiffness * (n * n - 1) / 2);

    /// <summary>Whether two frequencies are less than half a semitone apart.</summary>
    public static bool AreNear(double one, double other) => Math.Abs(Math.Log2(one / other)) < 0.04;
}
