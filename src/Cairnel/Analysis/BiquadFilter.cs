using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>A second-order high-pass or low-pass filter.</summary>
internal struct BiquadFilter
{
    private readonly double _b0;
    private readonly double _b1;
    private readonly double _minusA1;
    private readonly double _minusA2;
    private double _state1;
    private double _state2;

    private BiquadFilter(double b0, double b1, double minusA1, double minusA2)
    {
        _b0 = b0;
        _b1 = b1;
        _minusA1 = minusA1;
        _minusA2 = minusA2;
    }

    public static BiquadFilter HighPass(double frequency, double rate) => Create(frequency, rate, sign: -1);

    public static BiquadFilter LowPass(double frequency, double rate) => Create(frequency, rate, sign: 1);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float Process(float sample)
    {
        // Each sample depends on the previous state, so that is added in a single step to keep the latency short.
        var output = _b0 * sample + _state1;
        _state1 = Math.FusedMultiplyAdd(_minusA1, output, _b1 * sample + _state2);
        // The third coefficient, b2, equals b0.
        _state2 = _b0 * sample + _minusA2 * output;
        return (float)output;
    }

    private static BiquadFilter Create(double frequency, double rate, int sign)
    {
        var (sine, cosine) = Math.SinCos(2 * Math.PI * frequency / rate);
        // A Butterworth filter, whose quality factor is 1/√2.
        var alpha = sine / Math.Sqrt(2);
        var b0 = (1 - sign * cosine) / 2 / (1 + alpha);
        return new BiquadFilter(b0, 2 * sign * b0, 2 * cosine / (1 + alpha), (alpha - 1) / (1 + alpha));
    }
}
