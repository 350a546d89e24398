namespace Cairnel.Analysis;

/// <summary>A filter of the second order that takes away what lies below a frequency.</summary>
internal sealed class HighPass
{
    private readonly double _gain, _last, _before;
    private double _first, _second;

    public HighPass(double frequency, double rate)
    {
        var (sine, cosine) = Math.SinCos(2 * Math.PI * frequency / rate);
        var width = sine / Math.Sqrt(2);
        _gain = (1 + cosine) / 2 / (1 + width);
        _last = 2 * cosine / (1 + width);
        _before = (width - 1) / (1 + width);
    }

    public float Next(float sample)
    {
        // A microphone that delivers nonsense must not silence the library for good.
        double input = float.IsFinite(sample) ? sample : 0;
        var output = _gain * input + _first;
        _first = -2 * _gain * input + _last * output + _second;
        _second = _gain * input + _before * output;
        return (float)output;
    }
}
