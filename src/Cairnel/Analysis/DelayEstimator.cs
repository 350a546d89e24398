using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Finds what the application plays in what the microphone hears. Only the phases of both are compared: what a
/// loudspeaker, a room and somebody who plays along change is above all how loud each frequency is.</summary>
internal sealed class DelayEstimator
{
    /// <summary>One of so many samples is enough.</summary>
    private const int Decimation = 4;

    /// <summary>Samples in sight, of what is heard and of what was played.</summary>
    private const int HeardWindow = 1 << 16;
    private const int PlayedWindow = 2 * HeardWindow;

    private const int MaxHop = 2048;

    /// <summary>In hertz, what small loudspeakers play and cheap microphones hear.</summary>
    private const double MinHertz = 200;
    private const double MaxHertz = 3500;

    /// <summary>How far the best place has to stand out from all that are so many seconds away from it.</summary>
    private const float MinPeakRatio = 2;
    private const double PeakSeconds = 0.02;

    private readonly EchoReference _reference;
    private readonly RealFft _transform = new(PlayedWindow / Decimation);
    private readonly float[] _heard = new float[(HeardWindow + MaxHop) / Decimation];
    private readonly float[] _samples = new float[PlayedWindow / Decimation];
    private readonly float[] _window = Window.Hann(HeardWindow / Decimation);
    private readonly ComplexVector4[] _heardBins;
    private readonly ComplexVector4[] _playedBins;
    private readonly int _lowestBin;
    private readonly int _peakWidth;
    private float _sum;
    private int _filled;

    public DelayEstimator(EchoReference source, double rate)
    {
        _reference = source;
        _lowestBin = (int)(MinHertz / rate * PlayedWindow / 4);
        _peakWidth = (int)(PeakSeconds * rate / Decimation);
        _heardBins = new ComplexVector4[(int)(MaxHertz / rate * PlayedWindow / 4)];
        _playedBins = new ComplexVector4[_heardBins.Length];
    }

    /// <summary>Samples that were heard.</summary>
    public long HeardSamples { get; private set; }

    /// <returns>Whether there is enough new to look for.</returns>
    public bool AddHeard(ReadOnlySpan<float> samples)
    {
        foreach (var sample in samples)
        {
            _sum += sample / Decimation;
            if (++HeardSamples % Decimation > 0)
                continue;
            _heard[_filled++] = _sum;
            _sum = 0;
        }

        return _filled >= HeardWindow / Decimation;
    }

    /// <param name="pace">How far one goes on in what was played while one sample is heard.</param>
    /// <param name="near">Where the microphone should be, give or take the range. A place there needn't stand out from
    /// others: a song repeats itself, and so do the clicks before it.</param>
    /// <returns>Where the microphone is now, if that is plain.</returns>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public double? Estimate(double pace, double near, double range)
    {
        var end = _reference.End;
        ReadPlayed(end - PlayedWindow * pace, pace);
        _transform.Forward(_samples, _playedBins);
        ReadHeard();
        _transform.Forward(_samples, _heardBins);
        _heardBins.AsSpan(.._lowestBin).Clear();
        for (var i = _lowestBin; i < _heardBins.Length; i++)
        {
            var both = _heardBins[i] * _playedBins[i].Conjugate;
            _heardBins[i] = Vector4.One / Vector4.SquareRoot(both.Power + new Vector4(1e-30f)) * both;
        }

        _transform.Inverse(_heardBins, _samples);
        var fits = _samples.AsSpan(..(HeardWindow / Decimation));
        var (soonest, latest) = (Late(near + range), Late(near - range));
        var late = soonest + FindPeak(fits[soonest..latest]) ?? FindPeak(fits);
        return end - late * Decimation * pace;

        int Late(double place) =>
            double.IsNaN(place) ? 0 : (int)Math.Clamp((end - place) / pace / Decimation, 0, HeardWindow / Decimation);
    }

    private void ReadPlayed(double place, double pace)
    {
        // Whoever plays waits meanwhile, so not all at once.
        Span<float> samples = stackalloc float[256 * Decimation];
        for (var i = 0; i < _samples.Length; place += samples.Length * pace)
        {
            _reference.Read(samples, place, pace);
            for (var at = 0; at < samples.Length; at += Decimation)
                _samples[i++] = VectorMath.Sum(samples.Slice(at, Decimation)) / Decimation;
        }
    }

    /// <summary>Half of it stays in sight for the next time.</summary>
    private void ReadHeard()
    {
        const int length = HeardWindow / Decimation;
        _samples.AsSpan().Clear();
        VectorMath.Multiply(_heard.AsSpan(_filled - length, length), _window, _samples.AsSpan(^length..));
        _heard.AsSpan(_filled - length / 2, length / 2).CopyTo(_heard);
        _filled = length / 2;
    }

    /// <returns>How late the two fit best, between two samples.</returns>
    private double? FindPeak(Span<float> fits)
    {
        var best = 0;
        for (var i = 0; i < fits.Length; i++)
        {
            fits[i] = Math.Abs(fits[i]);
            if (fits[i] > fits[best])
                best = i;
        }

        // What lies outside may fit better still.
        if (best == 0 || best == fits.Length - 1)
            return null;
        var others = Math.Max(VectorMath.Max(fits[..Math.Max(0, best - _peakWidth)]),
            VectorMath.Max(fits[Math.Min(fits.Length, best + _peakWidth)..]));
        if (fits[best] <= MinPeakRatio * others)
            return null;
        float before = fits[best - 1], after = fits[best + 1];
        return best + (after - before) / (4 * fits[best] - 2 * (before + after));
    }
}
