using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>The power of the background noise in each bin of a spectrum: hiss, fans and hum. It is learned while
/// nothing is played, with a delay, so that the beginning of a note isn't included.</summary>
internal sealed class NoiseFloor
{
    /// <summary>The seconds after which a spectrum is learned, if no note has begun meanwhile.</summary>
    private const double DelaySeconds = 0.16;

    /// <summary>The seconds for which nothing is learned after a sudden sound, which fades meanwhile.</summary>
    private const double DecaySeconds = 0.45;

    private readonly float[][] _pending;
    private readonly float[] _power;
    private readonly float[] _smoothedPower;
    private readonly float[] _mean;
    private readonly float _binWidth;
    private readonly float _hopSeconds;
    private int _nextIndex;

    /// <summary>The number of spectra that wait to be learned.</summary>
    private int _pendingCount;

    private int _decayHops;
    private double _recentPower;
    private bool _isKnown;

    public NoiseFloor(Spectrum spectrum, float hopSeconds)
    {
        _binWidth = spectrum.BinWidth;
        _hopSeconds = hopSeconds;
        _power = new float[spectrum.Power.Length];
        _smoothedPower = new float[_power.Length];
        _mean = new float[_power.Length];
        _pending = new float[(int)Math.Ceiling(DelaySeconds / hopSeconds)][];
        for (var i = 0; i < _pending.Length; i++)
            _pending[i] = new float[_power.Length];
    }

    /// <summary>The power of the background noise.</summary>
    public double TotalPower { get; private set; }

    /// <summary>Returns the noise power per hertz at a frequency.</summary>
    public double Density(double frequency) =>
        _power[Math.Min((int)(frequency / _binWidth + 0.5), _power.Length - 1)] / (Window.HannWidth * _binWidth);

    /// <summary>Fills in the power that a tone has to exceed in each bin.</summary>
    public void FillThresholds(Span<float> thresholds)
    {
        // Noise varies, but rarely exceeds eight times its mean power.
        for (var i = 0; i < thresholds.Length; i++)
            thresholds[i] = 8 * _power[i] + PeakList.SilentPower;
    }

    /// <summary>Limits the noise to what is heard. Otherwise a strum that rang when the microphone opened would count
    /// as noise for a long time.</summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public void Limit(Spectrum spectrum)
    {
        // Noise varies with time and frequency, so this uses the mean of five bins, and allows four times that.
        Array.Clear(_mean);
        for (var shift = 0; shift < 5; shift++)
            VectorMath.AddScaled(_mean.AsSpan(2, _mean.Length - 4), spectrum.Power[shift..], 1 / 5f);
        _mean.AsSpan(0, 2).Fill(_mean[2]);
        _mean.AsSpan(_mean.Length - 2).Fill(_mean[^3]);
        // Moves the smoothed power a third of the way to the mean.
        VectorMath.AddScaled(_mean, _smoothedPower, -1);
        VectorMath.AddScaled(_smoothedPower, _mean, 1 / 3f);
        for (var i = 0; i < _power.Length; i++)
            _power[i] = Math.Min(_power[i], 4 * _smoothedPower[i]);
        TotalPower = Spectrum.Sum(_power);
    }

    /// <summary>Learns from a spectrum.</summary>
    /// <param name="spectrum">A sound without strings.</param>
    /// <param name="seconds">The time in which a new sound is learned.</param>
    public void Update(Spectrum spectrum, float seconds)
    {
        var total = spectrum.TotalPower;
        if (_isKnown && total > 3 * _recentPower)
        {
            _decayHops = (int)(DecaySeconds / _hopSeconds);
            _pendingCount = 0;
        }
        _recentPower += (total - _recentPower) / 4;
        if (_decayHops-- > 0)
            return;

        var oldest = _pending[_nextIndex];
        if (_pendingCount == _pending.Length)
            Learn(oldest, _isKnown ? _hopSeconds / seconds : 1);
        else
            _pendingCount++;
        spectrum.Power.CopyTo(oldest);
        _nextIndex = (_nextIndex + 1) % _pending.Length;
    }

    /// <summary>Drops the pending spectra, which contained a string.</summary>
    public void DiscardPending() => _pendingCount = 0;

    private void Learn(float[] spectrum, float learningRate)
    {
        _isKnown = true;
        for (var i = 0; i < spectrum.Length; i++)
            _power[i] += learningRate * (spectrum[i] - _power[i]);
        TotalPower = Spectrum.Sum(_power);
    }
}
