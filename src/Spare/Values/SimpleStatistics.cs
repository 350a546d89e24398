namespace Tamsil;

/// <summary>Mean and variance of numbers that come one by one and are not kept.</summary>
public sealed class SimpleStatistics(int count = 0, double mean = 0, double m2 = 0)
{
    private double _mean = mean;

    /// <summary>The squared distances from the mean, added up.</summary>
    private double _m2 = m2;

    /// <summary>To be saved, and gone on with later.</summary>
    public sealed record State(int Count = 0, double Mean = 0, double M2 = 0);

    public int Count { get; set; } = count;

    public double Mean => Count < 1 ? 0 : _mean;

    /// <summary>Of these numbers.</summary>
    public double Variance => Count < 2 ? 0 : _m2 / Count;

    /// <summary>Of all numbers that these were drawn from.</summary>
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
        var distance = x - _mean;
        _mean += distance / Count;
        _m2 += distance * (x - _mean);
    }

    public void Reset() => Serialized = null;
}
