namespace Cairnel.Analysis;

/// <summary>Finds the one pitch and the one stiffness that explain how far each partial was from where it was expected.
/// A partial counts by how sure it is, and less once the others contradict it.</summary>
internal ref struct PartialFit(Span<double> cents, Span<double> errors)
{
    /// <summary>Cents by which stiffness 1 lifts a partial n, for each n² - 1.</summary>
    private const double CentsOfStiffness = 600 / 0.6931471805599453;

    /// <summary>Strings differ little in stiffness. Without this, one false partial could bend the whole row.</summary>
    private const double StiffnessSpread = 3.5e-5;

    private readonly Span<double> _cents = cents;
    private readonly Span<double> _errors = errors;

    /// <summary>Cents from the expected pitch to the true one.</summary>
    public double Pitch { get; private set; }

    public double Stiffness { get; private set; }

    public void Solve(double expectedStiffness)
    {
        const int rounds = 3;
        for (var round = 0; round < rounds; round++)
        {
            // Least squares for a straight line over n² - 1: its height is the pitch, its slope the stiffness.
            var spread = StiffnessSpread * CentsOfStiffness;
            double ones = 0, slopes = 0, squares = 1 / (spread * spread);
            double heights = 0, products = (Reading.UsualStiffness - expectedStiffness) * CentsOfStiffness * squares;
            for (var i = 0; i < _cents.Length; i++)
            {
                double x = i * (i + 2), weight = Weight(i, round, expectedStiffness);
                ones += weight;
                slopes += weight * x;
                squares += weight * x * x;
                heights += weight * _cents[i];
                products += weight * x * _cents[i];
            }
            var determinant = ones * squares - slopes * slopes;
            Pitch = (heights * squares - slopes * products) / determinant;
            Stiffness = expectedStiffness + (ones * products - slopes * heights) / determinant / CentsOfStiffness;
        }
    }

    private readonly double Weight(int i, int round, double expectedStiffness)
    {
        var weight = 1 / (_errors[i] * _errors[i]);
        if (round == 0)
            return weight;
        var off = _cents[i] - Pitch - (Stiffness - expectedStiffness) * CentsOfStiffness * i * (i + 2);
        return weight / (1 + off * off * weight / 4);
    }
}
