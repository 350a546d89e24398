namespace Cairnel.Analysis;

/// <summary>What is known of a string that sounds.</summary>
internal readonly record struct Reading
{
    public const double UsualStiffness = 4e-5;

    /// <summary>Of the lowest partial, in hertz.</summary>
    public double Frequency { get; init; }

    /// <summary>How far the upper partials lie above the multiples of the lowest.</summary>
    public double Stiffness { get; init; }

    /// <summary>Cents by which the pitch moved from the first half of the look to the second.</summary>
    public double Drift { get; init; }

    public double Uncertainty { get; init; }
    public double Power { get; init; }
    public double Total { get; init; }
    public double Length { get; init; }
    public double Age { get; init; }
    public double Growth { get; init; }

    public double Note => 69 + 12 * Math.Log2(Frequency / 440);
    public double Share => Total > 0 ? Math.Min(1, Power / Total) : 0;

    public double Partial(int n) => n * Frequency * (1 + Stiffness * (n * n - 1) / 2);
}
