namespace Spare;

/// <summary>A Butterworth filter of second order: flat in the passband, and 12 dB per octave in the stopband.</summary>
public abstract class ButterworthFilter : Filter
{
    public const float MinCutoffFrequency = 20;

    /// <summary>The maximum cutoff frequency, relative to the sample rate.</summary>
    private const float MaxCutoffFraction = 0.4f;

    private (float A1, float A2, float A3, float B1, float B2) _coefficients;
    private float _x1;
    private float _x2;
    private float _y1;
    private float _y2;

    protected ButterworthFilter() => UpdateCoeffs();

    public override float Cutoff
    {
        get => base.Cutoff;
        set => base.Cutoff = Math.Clamp(value, MinCutoffFrequency, MaxCutoffFraction * SampleRate);
    }

    public override void Reset()
    {
        _x1 = _x2 = _y1 = _y2 = 0;
        UpdateCoeffs();
    }

    public override float Process(float sample)
    {
        var (a1, a2, a3, b1, b2) = _coefficients;
        var y = a1 * sample + a2 * _x1 + a3 * _x2 - b1 * _y1 - b2 * _y2;
        _x2 = _x1;
        _x1 = sample;
        _y2 = _y1;
        _y1 = y;
        return y;
    }

    protected sealed override void UpdateCoeffs() =>
        _coefficients = CalculateCoefficients(MathF.Tan(MathF.PI * Cutoff / SampleRate));

    /// <summary>Returns the coefficients of the digital filter. The cutoff is that of the analogue one from which it is
    /// derived by the bilinear transform.</summary>
    protected abstract (float A1, float A2, float A3, float B1, float B2) CalculateCoefficients(float cutoff);
}
