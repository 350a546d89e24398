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

    private BiquadFilter(double ahead, double middle, double last, double before)
    {
        _b0 = ahead;
        _b1 = middle;
        _minusA1 = last;
        _minusA2 = before;
    }

    public static BiquadFilter HighPass(double frequency, double rate) => Create(frequency, rate, passes: -1);

    public static BiquadFilter LowPass(double frequency, double rate) => Create(frequency, rate, passes: 1);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float Process(float sample)
    {
        // Each sample depends on the previous state, so that is added in a single step to keep the latency short.
        var output = _b0 * sample + _state1;
        _state1 = Math.FusedMultiplyAdd(_minusA1, output, _b1 * sample + _state2);
        _state2 = _b0 * sample + _minusA2 * output;
        return (float)output;
    }

    private static BiquadFilter Create(double frequency, double rate, int passes)
    {
        var (sine, cosine) = Math.SinCos(2 * Math.PI * frequency / rate);
        var width = sine / Math.Sqrt(2);
        var ahead = (1 - passes * cosine) / 2 / (1 + width);
        return new BiquadFilter(ahead, 2 * passes * ahead, 2 * cosine / (1 + width), (width - 1) / (1 + width));
    }
}
