namespace Cairnel.Analysis;

/// <summary>Fits one pitch and one stiffness to the deviations of the partials. Each is weighted by its certainty, and
/// less if the others contradict it.</summary>
internal ref struct PartialFit(Span<double> cents, Span<double> errors)
{
    /// <summary>The cents by which a stiffness of 1 raises partial n, relative to n² - 1. The divisor is the natural
    /// logarithm of 2.</summary>
    private const double CentsOfStiffness = 600 / 0.6931471805599453;

    /// <summary>The spread of stiffness among strings, which keeps a false partial from bending the fit.</summary>
    private const double StiffnessSpread = 3.5e-5;

    private readonly Span<double> _cents = cents;
    private readonly Span<double> _errors = errors;

    /// <summary>The deviation from the expected pitch, in cents.</summary>
    public double Pitch { get; private set; }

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
            for (var i = 0; i < _cents.Length; i++)
            {
                // n² - 1 for partial n = i + 1.
                double x = i * (i + 2), weight = Weight(i, round, expectedStiffness);
                weightSum += weight;
                xSum += weight * x;
                xxSum += weight * x * x;
                ySum += weight * _cents[i];
                xySum += weight * x * _cents[i];
            }
            var determinant = weightSum * xxSum - xSum * xSum;
            Pitch = (ySum * xxSum - xSum * xySum) / determinant;
            Stiffness = expectedStiffness + (weightSum * xySum - xSum * ySum) / determinant / CentsOfStiffness;
        }
    }

    private readonly double Weight(int i, int round, double expectedStiffness)
    {
        var weight = 1 / (_errors[i] * _errors[i]);
        if (round == 0)
            return weight;
        var residual = _cents[i] - Pitch - (Stiffness - expectedStiffness) * CentsOfStiffness * i * (i + 2);
        // A partial that is off by two of its standard errors counts half.
        return weight / (1 + residual * residual * weight / 4);
    }
}
