namespace Support.Sounds;

/// <summary>A one-pole low-pass filter with this cut-off frequency.</summary>
internal struct OnePole(double frequency)
{
    private readonly double _pace = 1 - Math.Exp(-2 * Math.PI * frequency / Sound.Rate);
    private double _value;

    public double Follow(double sample) => _value += _pace * (sample - _value);
}
