namespace Cairnel.Analysis;

/// How the power of the latest samples spreads over frequency.
internal sealed class Spectrum
{
    /// Where noise begins to count, and how much of it a mean of its bins tells. Measured with white and pink noise.
    private const int LowestNoise = 20;
    private const double NoiseScale = 40;

    private readonly RealTransform _transform;
    private readonly float[] _window, _windowed, _power;
    private readonly float _scale;

    /// <param name="length">Samples looked at; a power of two.</param>
    /// <param name="rate">Samples a second.</param>
    /// <param name="highest">Where to stop, in hertz; 4,000 at most.</param>
    public Spectrum(int length, float rate, float highest)
    {
        var thin = length / ThinHistory.Step;
        _transform = new RealTransform(thin);
        _window = Window.Hann(thin);
        _windowed = new float[thin];
        BinWidth = rate / length;
        _power = new float[(int)(highest / BinWidth)];
        var sum = _window.Sum();
        _scale = 2 / (sum * sum);
    }

    /// Hertz from one bin to the next.
    public float BinWidth { get; }

    /// A steady tone's power, half its amplitude squared, stands in the bin at its frequency.
    public ReadOnlySpan<float> Power => _power;

    /// The power of all that sounds.
    public double Total => Sum(_power);

    /// The power of the noise between the tones, if it falls with frequency as in most rooms.
    public double Noise
    {
        get
        {
            // Small values decide a harmonic mean, so tones hardly count.
            double inverse = 0;
            var count = 0;
            for (var i = LowestNoise; i < _power.Length - 1; i += 2, count++)
                inverse += 1 / (i * (_power[i - 1] + _power[i] + _power[i + 1]) + 1e-20);
            return NoiseScale * count / inverse;
        }
    }

    /// The power of a sound with these bins.
    public static double Sum(ReadOnlySpan<float> power)
    {
        var sum = 0f;
        foreach (var value in power)
            sum += value;
        return sum / Window.HannWidth;
    }

    public void Look(SignalHistory history)
    {
        var samples = history.Thin.Latest(_window.Length);
        for (var i = 0; i < samples.Length; i++)
            _windowed[i] = samples[i] * _window[i];
        _transform.Power(_windowed, _power);
        for (var i = 0; i < _power.Length; i++)
            _power[i] *= _scale;
    }
}
