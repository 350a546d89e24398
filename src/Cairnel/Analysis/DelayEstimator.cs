using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Estimates the delay between what the application plays and what the microphone hears. It compares only
/// phases, since the loudspeaker, the room and the player mostly change the loudness.</summary>
internal sealed class DelayEstimator
{
    /// <summary>The decimation factor.</summary>
    private const int Decimation = 4;

    /// <summary>The number of samples of the microphone that are compared.</summary>
    private const int HeardWindow = 1 << 16;
    /// <summary>The number of samples of the application that are compared.</summary>
    private const int PlayedWindow = 2 * HeardWindow;

    private const int MaxHop = 2048;

    /// <summary>The lowest frequency that small loudspeakers play, in hertz.</summary>
    private const double MinHertz = 200;
    /// <summary>The highest frequency that cheap microphones hear, in hertz.</summary>
    private const double MaxHertz = 3500;

    /// <summary>The minimum ratio of the best peak to others that aren't near it.</summary>
    private const float MinPeakRatio = 2;
    /// <summary>Positions nearer than this belong to the same peak, in seconds.</summary>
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

    /// <summary>The number of samples that the microphone has delivered.</summary>
    public long HeardSamples { get; private set; }

    /// <summary>Adds samples of the microphone.</summary>
    /// <returns>Whether there are enough for a new estimate.</returns>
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

    /// <summary>Estimates the microphone's position in what was played.</summary>
    /// <param name="pace">The ratio of the clocks: samples played per sample heard.</param>
    /// <param name="near">The expected position. A peak within `range` of it needn't stand out from others, since songs
    /// and clicks repeat themselves.</param>
    /// <returns>The position, or null if it isn't clear.</returns>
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
        var (soonest, latest) = (ToDelay(near + range), ToDelay(near - range));
        var late = soonest + FindPeak(fits[soonest..latest]) ?? FindPeak(fits);
        return end - late * Decimation * pace;

        int ToDelay(double place) =>
            double.IsNaN(place) ? 0 : (int)Math.Clamp((end - place) / pace / Decimation, 0, HeardWindow / Decimation);
    }

    private void ReadPlayed(double place, double pace)
    {
        // Reads in parts, since writers wait meanwhile.
        Span<float> samples = stackalloc float[256 * Decimation];
        for (var i = 0; i < _samples.Length; place += samples.Length * pace)
        {
            _reference.Read(samples, place, pace);
            for (var at = 0; at < samples.Length; at += Decimation)
                _samples[i++] = VectorMath.Sum(samples.Slice(at, Decimation)) / Decimation;
        }
    }

    /// <summary>Reads the microphone's window, and keeps half of it for the next estimate.</summary>
    private void ReadHeard()
    {
        const int length = HeardWindow / Decimation;
        _samples.AsSpan().Clear();
        VectorMath.Multiply(_heard.AsSpan(_filled - length, length), _window, _samples.AsSpan(^length..));
        _heard.AsSpan(_filled - length / 2, length / 2).CopyTo(_heard);
        _filled = length / 2;
    }

    /// <summary>Finds the highest peak of the correlation.</summary>
    /// <returns>The delay in decimated samples, with a fraction, or null if no peak stands out.</returns>
    private double? FindPeak(Span<float> fits)
    {
        var best = 0;
        for (var i = 0; i < fits.Length; i++)
        {
            fits[i] = Math.Abs(fits[i]);
            if (fits[i] > fits[best])
                best = i;
        }

        // There may be a better match outside the range.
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
