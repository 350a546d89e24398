using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>A filter of the second order that weakens what lies below or above a frequency.</summary>
internal struct Filter
{
    private readonly double _ahead, _middle, _last, _before;
    private double _first, _second;

    private Filter(double ahead, double middle, double last, double before) =>
        (_ahead, _middle, _last, _before) = (ahead, middle, last, before);

    public static Filter HighPass(double frequency, double rate) => Create(frequency, rate, passes: -1);

    public static Filter LowPass(double frequency, double rate) => Create(frequency, rate, passes: 1);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float Next(float sample)
    {
        // Each sample waits for what the one before it left, so that is added in a single step.
        var output = _ahead * sample + _first;
        _first = Math.FusedMultiplyAdd(_last, output, _middle * sample + _second);
        _second = _ahead * sample + _before * output;
        return (float)output;
    }

    private static Filter Create(double frequency, double rate, int passes)
    {
        var (sine, cosine) = Math.SinCos(2 * Math.PI * frequency / rate);
        var width = sine / Math.Sqrt(2);
        var ahead = (1 - passes * cosine) / 2 / (1 + width);
        return new Filter(ahead, 2 * passes * ahead, 2 * cosine / (1 + width), (width - 1) / (1 + width));
    }
}
