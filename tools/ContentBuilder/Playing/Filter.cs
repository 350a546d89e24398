using System.Runtime.Intrinsics;

namespace ContentBuilder.Playing;

/// <summary>Lifts or lowers a part of what is heard. It remembers where it was, so a long sound may come in
/// pieces.</summary>
internal sealed class Filter
{
    private readonly double _b0, _b1, _b2, _a1, _a2;
    private double _heard, _heardBefore, _passed, _passedBefore;

    private Filter(double b0, double b1, double b2, double a1, double a2) =>
        (_b0, _b1, _b2, _a1, _a2) = (b0, b1, b2, a1, a2);

    /// <summary>Takes away what is lower.</summary>
    public static Filter LowCut(double frequency, double q = 0.7071)
    {
        var (k, whole) = Parts(frequency, q);
        return new(1 / whole, -2 / whole, 1 / whole, 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole);
    }

    /// <summary>Takes away what is higher.</summary>
    public static Filter HighCut(double frequency, double q = 0.7071)
    {
        var (k, whole) = Parts(frequency, q);
        return new(k * k / whole, 2 * k * k / whole, k * k / whole, 2 * (k * k - 1) / whole,
            (1 - k / q + k * k) / whole);
    }

    /// <summary>Makes what is higher this many times as strong.</summary>
    public static Filter Shelf(double frequency, double gain, double q = 0.7071)
    {
        var (k, whole) = Parts(frequency, q);
        var middle = Math.Pow(gain, 0.4996667741545416);
        return new((gain + middle * k / q + k * k) / whole, 2 * (k * k - gain) / whole,
            (gain - middle * k / q + k * k) / whole, 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole);
    }

    /// <summary>Both may be the same memory.</summary>
    public void Pass(ReadOnlySpan<float> sound, Span<float> heard)
    {
        var (b0, b1, b2, a1, a2) = (_b0, _b1, _b2, _a1, _a2);
        var (x1, x2, y1, y2) = (_heard, _heardBefore, _passed, _passedBefore);
        for (var i = 0; i < sound.Length; i++)
        {
            double x = sound[i];
            // Each sample waits for the one before it, so that one comes in last, and in a single step.
            var y = Math.FusedMultiplyAdd(-a1, y1, b0 * x + b1 * x1 + b2 * x2 - a2 * y2);
            (x1, x2, y1, y2) = (x, x1, y, y1);
            heard[i] = (float)y;
        }

        (_heard, _heardBefore, _passed, _passedBefore) = (x1, x2, y1, y2);
    }

    /// <summary>The energy of what each pair of filters lets through, one filter after the other. There can be eight
    /// pairs: they work side by side, and take no longer than one.</summary>
    public static double[] Energies(ReadOnlySpan<float> sound, (Filter First, Filter Second)[] pairs)
    {
        var (b0, b1, b2, a1, a2) = Lanes([.. pairs.Select(static pair => pair.First)]);
        var (d0, d1, d2, c1, c2) = Lanes([.. pairs.Select(static pair => pair.Second)]);
        Vector512<double> x1 = default, x2 = default, y1 = default, y2 = default, z1 = default, z2 = default;
        Vector512<double> energies = default;
        foreach (var sample in sound)
        {
            var x = Vector512.Create((double)sample);
            var y = b0 * x + b1 * x1 + b2 * x2 - a2 * y2 - a1 * y1;
            var z = d0 * y + d1 * y1 + d2 * y2 - c2 * z2 - c1 * z1;
            (x1, x2, y1, y2, z1, z2) = (x, x1, y, y1, z, z1);
            energies += z * z;
        }

        return [.. Enumerable.Range(0, pairs.Length).Select(i => energies[i])];
    }

    private static (Vector512<double> B0, Vector512<double> B1, Vector512<double> B2, Vector512<double> A1,
        Vector512<double> A2) Lanes(Filter[] filters)
    {
        return (Lane(static f => f._b0), Lane(static f => f._b1), Lane(static f => f._b2), Lane(static f => f._a1),
            Lane(static f => f._a2));

        Vector512<double> Lane(Func<Filter, double> part)
        {
            var lanes = new double[Vector512<double>.Count];
            for (var i = 0; i < filters.Length; i++)
                lanes[i] = part(filters[i]);
            return Vector512.Create(lanes);
        }
    }

    private static (double K, double Whole) Parts(double frequency, double q)
    {
        var k = Math.Tan(Math.PI * frequency / Track.Rate);
        return (k, 1 + k / q + k * k);
    }
}
