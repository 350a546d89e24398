namespace Tamsil;

/// <summary>Computes mean and variance of numbers without storing them.</summary>
public sealed class SimpleStatistics(int count = 0, double mean = 0, double m2 = 0)
{
    private double _mean = mean;

    /// <summary>The sum of the squared distances from the mean.</summary>
    private double _m2 = m2;

    /// <summary>The state, which can be stored and continued later.</summary>
    public sealed record State(int Count = 0, double Mean = 0, double M2 = 0);

    public int Count { get; set; } = count;

    public double Mean => Count < 1 ? 0 : _mean;

    /// <summary>The variance of these numbers.</summary>
    public double Variance => Count < 2 ? 0 : _m2 / Count;

    /// <summary>The estimated variance of the population from which the numbers are a sample.</summary>
    public double SampleVariance => Count < 2 ? 0 : _m2 / (Count - 1);

    public double StdDev => Math.Sqrt(Variance);

    public double SampleStdDev => Math.Sqrt(SampleVariance);

    public State? Serialized
    {
        get => new(Count, _mean, _m2);
        set => (Count, _mean, _m2) = value ?? new();
    }

    public void AddDataPoint(double x)
    {
        Count++;
        // Welford's method, which stays exact for large numbers.
        var distance = x - _mean;
        _mean += distance / Count;
        _m2 += distance * (x - _mean);
    }

    public void Reset() => Serialized = null;
}
