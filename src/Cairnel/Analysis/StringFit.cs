namespace Cairnel.Analysis;

/// <summary>Finds the pitch and the stiffness of a string that fit best to the measured partials. Each partial is
/// weighted by its certainty, and counts less if the others contradict it.</summary>
/// <param name="cents">The deviation of each partial from its expected frequency.</param>
/// <param name="errors">The likely error of each deviation, in cents.</param>
internal ref struct StringFit(Span<double> cents, Span<double> errors)
{
    /// <summary>The cents by which a stiffness of 1 raises partial n, relative to n² - 1. The divisor is the natural
    /// logarithm of 2.</summary>
    private const double CentsOfStiffness = 600 / 0.6931471805599453;

    /// <summary>The spread of stiffness among strings, which keeps a false partial from bending the fit.</summary>
    private const double StiffnessSpread = 3.5e-5;

    private readonly Span<double> _partialCents = cents;
    private readonly Span<double> _errors = errors;

    /// <summary>The deviation from the expected pitch, in cents.</summary>
    public double PitchCents { get; private set; }

    public double Stiffness { get; private set; }

    public void Solve(double expectedStiffness)
    {
        const int rounds = 3;
        for (var round = 0; round < rounds; round++)
        {
            // A least-squares line over n² - 1: its height is the pitch, and its slope the stiffness.
            // The usual stiffness counts like one more measurement, with this error.
            var spread = StiffnessSpread * CentsOfStiffness;
            double weightSum = 0, xSum = 0, xxSum = 1 / (spread * spread);
            double ySum = 0, xySum = (StringReading.UsualStiffness - expectedStiffness) * CentsOfStiffness * xxSum;
            for (var i = 0; i < _partialCents.Length; i++)
            {
                // n² - 1 for partial n = i + 1.
                double x = i * (i + 2), weight = GetWeight(i, round, expectedStiffness);
                weightSum += weight;
                xSum += weight * x;
                xxSum += weight * x * x;
                ySum += weight * _partialCents[i];
                xySum += weight * x * _partialCents[i];
            }
            var determinant = weightSum * xxSum - xSum * xSum;
            PitchCents = (ySum * xxSum - xSum * xySum) / determinant;
            Stiffness = expectedStiffness + (weightSum * xySum - xSum * ySum) / determinant / CentsOfStiffness;
        }
    }

    private readonly double GetWeight(int i, int round, double expectedStiffness)
    {
        var weight = 1 / (_errors[i] * _errors[i]);
        if (round == 0)
            return weight;
        var residual = _partialCents[i] - PitchCents - (Stiffness - expectedStiffness) * CentsOfStiffness * i * (i + 2);
        // A partial that is off by two of its standard errors counts half.
        return weight / (1 + residual * residual * weight / 4);
    }
}
