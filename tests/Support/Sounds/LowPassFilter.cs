namespace Support.Sounds;

/// <summary>A one-pole low-pass filter with this cut-off frequency.</summary>
internal struct LowPassFilter(double frequency)
{
    private readonly double _coefficient = 1 - Math.Exp(-2 * Math.PI * frequency / Sound.Rate);
    private double _value;

    public double Filter(double sample) => _value += _coefficient * (sample - _value);
}
