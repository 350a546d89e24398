namespace Cairnel.Analysis;

/// <summary>The power spectrum of the latest samples.</summary>
internal sealed class Spectrum
{
    /// <summary>The first bin that counts when noise is measured.</summary>
    private const int LowestNoiseBin = 20;
    /// <summary>Converts the mean of the bins to the noise power. Measured with white and pink noise.</summary>
    private const double NoiseScale = 40;

    /// <summary>The maximum power of a tone, relative to its power before the application's own music was removed. It
    /// is more than 1, since the music may weaken a string with the same note.</summary>
    private const float MaxGain = 4;

    private readonly RealFft _transform;
    private readonly float[] _window;
    private readonly float[] _windowed;
    private readonly float[] _power;
    private readonly float[] _powerWithSong;

    /// <param name="length">The number of samples: eight times a power of four.</param>
    /// <param name="rate">The sample rate.</param>
    /// <param name="highest">The highest frequency, in hertz, up to 4,000.</param>
    public Spectrum(int length, float rate, float highest)
    {
        var decimatedLength = length / DecimatedHistory.Factor;
        _transform = new RealFft(decimatedLength);
        _window = Window.Hann(decimatedLength);
        _windowed = new float[decimatedLength];
        BinWidth = rate / length;
        _power = new float[(int)(highest / BinWidth)];
        _powerWithSong = new float[_power.Length];
        var scale = MathF.Sqrt(2) / _window.Sum();
        for (var i = 0; i < decimatedLength; i++)
            _window[i] *= scale;
    }

    /// <summary>The width of a bin, in hertz.</summary>
    public float BinWidth { get; }

    /// <summary>The power in each bin. A steady tone has half of its squared amplitude.</summary>
    public ReadOnlySpan<float> Power => _power;

    /// <summary>The power of the whole signal.</summary>
    public double TotalPower => Sum(_power);

    /// <summary>The power of the noise between the tones, assuming that it falls with frequency.</summary>
    public double NoisePower
    {
        get
        {
            // A harmonic mean is dominated by small values, so tones hardly count.
            double inverse = 0;
            var count = 0;
            for (var i = LowestNoiseBin; i < _power.Length - 1; i += 2, count++)
                inverse += 1 / (i * (_power[i - 1] + _power[i] + _power[i + 1]) + 1e-20);
            return NoiseScale * count / inverse;
        }
    }

    /// <summary>Returns the total power of some bins.</summary>
    public static double Sum(ReadOnlySpan<float> power) => VectorMath.Sum(power) / Window.HannWidth;

    public void Update(SignalHistory history)
    {
        var samples = history.Decimated.Latest(_window.Length);
        var samplesWithSong = history.DecimatedWithSong.Latest(_window.Length);
        ComputePower(samples, _power);
        if (samples.SequenceEqual(samplesWithSong))
            return;
        // Where a player has the song's chords, the echo canceller takes a little of the strings for an echo. It then
        // adds the other notes of the song instead of removing them, and would complete a wrong chord.
        ComputePower(samplesWithSong, _powerWithSong);
        for (var i = 0; i < _power.Length; i++)
            _power[i] = Math.Min(_power[i], MaxGain * _powerWithSong[i]);
    }

    private void ComputePower(ReadOnlySpan<float> samples, Span<float> power)
    {
        VectorMath.Multiply(samples, _window, _windowed);
        _transform.ComputePower(_windowed, power);
    }
}
