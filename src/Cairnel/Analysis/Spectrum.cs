namespace Cairnel.Analysis;

/// <summary>How the power of the latest samples spreads over frequency.</summary>
internal sealed class Spectrum
{
    /// <summary>Where noise begins to count, and how much of it a mean of its bins tells. Measured with white and pink
    /// noise.</summary>
    private const int LowestNoiseBin = 20;
    private const double NoiseScale = 40;

    private readonly RealFft _transform;
    private readonly float[] _window;
    private readonly float[] _windowed;
    private readonly float[] _power;

    /// <param name="length">Samples looked at; eight times a power of four.</param>
    /// <param name="rate">Samples a second.</param>
    /// <param name="highest">Where to stop, in hertz; 4,000 at most.</param>
    public Spectrum(int length, float rate, float highest)
    {
        var thin = length / DecimatedHistory.Factor;
        _transform = new RealFft(thin);
        _window = Window.Hann(thin);
        _windowed = new float[thin];
        BinWidth = rate / length;
        _power = new float[(int)(highest / BinWidth)];
        var scale = MathF.Sqrt(2) / _window.Sum();
        for (var i = 0; i < thin; i++)
            _window[i] *= scale;
    }

    /// <summary>Hertz from one bin to the next.</summary>
    public float BinWidth { get; }

    /// <summary>A steady tone's power, half its amplitude squared, stands in the bin at its frequency.</summary>
    public ReadOnlySpan<float> Power => _power;

    /// <summary>The power of all that sounds.</summary>
    public double TotalPower => Sum(_power);

    /// <summary>The power of the noise between the tones, if it falls with frequency as in most rooms.</summary>
    public double NoisePower
    {
        get
        {
            // Small values decide a harmonic mean, so tones hardly count.
            double inverse = 0;
            var count = 0;
            for (var i = LowestNoiseBin; i < _power.Length - 1; i += 2, count++)
                inverse += 1 / (i * (_power[i - 1] + _power[i] + _power[i + 1]) + 1e-20);
            return NoiseScale * count / inverse;
        }
    }

    /// <summary>The power of a sound with these bins.</summary>
    public static double Sum(ReadOnlySpan<float> power) => VectorMath.Sum(power) / Window.HannWidth;

    public void Update(SignalHistory history)
    {
        VectorMath.Multiply(history.Decimated.Latest(_window.Length), _window, _windowed);
        _transform.Power(_windowed, _power);
    }
}
