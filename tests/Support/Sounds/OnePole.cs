namespace Support.Sounds;

/// <summary>A low-pass filter of first order with this cutoff frequency.</summary>
internal struct OnePole(double frequency)
{
    private readonly double _pace = 1 - Math.Exp(-2 * Math.PI * frequency / Sound.Rate);
    private double _value;

    public double Follow(double sample) => _value += _pace * (sample - _value);
}
