using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Estimates the delay between what the application plays and what the microphone hears. It compares only
/// phases, since the loudspeaker, the room and the player mostly change the loudness.</summary>
internal sealed class DelayEstimator
{
    /// <summary>This many samples are averaged to one, which is fast and still exact enough for frequencies up to 3.5
    /// kHz.</summary>
    private const int Decimation = 4;

    /// <summary>The number of samples of the microphone that are compared.</summary>
    private const int HeardWindow = 1 << 16;
    /// <summary>The number of samples of the application that are compared.</summary>
    private const int PlayedWindow = 2 * HeardWindow;

    /// <summary>The maximum number of samples that are added at once.</summary>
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
    private readonly float[] _buffer = new float[PlayedWindow / Decimation];
    private readonly float[] _window = Window.Hann(HeardWindow / Decimation);
    private readonly ComplexVector4[] _heardBins;
    private readonly ComplexVector4[] _playedBins;
    private readonly int _lowestBin;
    private readonly int _peakWidth;
    private float _pendingSum;
    private int _heardCount;

    public DelayEstimator(EchoReference reference, double rate)
    {
        _reference = reference;
        // The division by 4 is for ComplexVector4, which holds four bins.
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
            _pendingSum += sample / Decimation;
            if (++HeardSamples % Decimation > 0)
                continue;
            _heard[_heardCount++] = _pendingSum;
            _pendingSum = 0;
        }

        return _heardCount >= HeardWindow / Decimation;
    }

    /// <summary>Drops all samples of the microphone. The next estimate needs new ones.</summary>
    public void Restart() => _heardCount = 0;

    /// <summary>Estimates the microphone's position in what was played.</summary>
    /// <param name="clockRatio">The ratio of the clocks: samples played per sample heard.</param>
    /// <param name="expected">The expected position; NaN if there is none. A peak within <paramref name="range"/> of it
    /// needn't stand out from others, since songs and clicks repeat themselves.</param>
    /// <returns>The position, or null if it isn't clear.</returns>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public double? Estimate(double clockRatio, double expected, double range)
    {
        var end = _reference.End;
        ReadPlayed(end - PlayedWindow * clockRatio, clockRatio);
        _transform.Forward(_buffer, _playedBins);
        ReadHeard();
        _transform.Forward(_buffer, _heardBins);
        _heardBins.AsSpan(.._lowestBin).Clear();
        for (var i = _lowestBin; i < _heardBins.Length; i++)
        {
            // Dividing by the magnitude leaves only the phase.
            var crossSpectrum = _heardBins[i] * _playedBins[i].Conjugate;
            _heardBins[i] = Vector4.One / Vector4.SquareRoot(crossSpectrum.Power + new Vector4(1e-30f)) * crossSpectrum;
        }

        _transform.Inverse(_heardBins, _buffer);
        var correlation = _buffer.AsSpan(..(HeardWindow / Decimation));
        var (minDelay, maxDelay) = (ToDelay(expected + range), ToDelay(expected - range));
        var delay = minDelay + FindPeak(correlation[minDelay..maxDelay]) ?? FindPeak(correlation);
        return end - delay * Decimation * clockRatio;

        int ToDelay(double position) =>
            // Without an expected position both ends of the range are 0, so the whole correlation is searched.
            double.IsNaN(position) ? 0 : (int)Math.Clamp(
                (end - position) / clockRatio / Decimation, 0, HeardWindow / Decimation);
    }

    private void ReadPlayed(double position, double clockRatio)
    {
        // Reads in parts, since writers wait meanwhile.
        Span<float> samples = stackalloc float[256 * Decimation];
        for (var i = 0; i < _buffer.Length; position += samples.Length * clockRatio)
        {
            _reference.Read(samples, position, clockRatio);
            for (var offset = 0; offset < samples.Length; offset += Decimation)
                _buffer[i++] = VectorMath.Sum(samples.Slice(offset, Decimation)) / Decimation;
        }
    }

    /// <summary>Reads the microphone's window, and keeps half of it for the next estimate.</summary>
    private void ReadHeard()
    {
        const int length = HeardWindow / Decimation;
        _buffer.AsSpan().Clear();
        VectorMath.Multiply(_heard.AsSpan(_heardCount - length, length), _window, _buffer.AsSpan(^length..));
        _heard.AsSpan(_heardCount - length / 2, length / 2).CopyTo(_heard);
        _heardCount = length / 2;
    }

    /// <summary>Finds the highest peak of the correlation.</summary>
    /// <returns>The delay in decimated samples, with a fraction, or null if no peak stands out.</returns>
    private double? FindPeak(Span<float> correlation)
    {
        var peakIndex = 0;
        for (var i = 0; i < correlation.Length; i++)
        {
            correlation[i] = Math.Abs(correlation[i]);
            if (correlation[i] > correlation[peakIndex])
                peakIndex = i;
        }

        // There may be a better match outside the range.
        if (peakIndex == 0 || peakIndex == correlation.Length - 1)
            return null;
        var secondPeak = Math.Max(VectorMath.Max(correlation[..Math.Max(0, peakIndex - _peakWidth)]),
            VectorMath.Max(correlation[Math.Min(correlation.Length, peakIndex + _peakWidth)..]));
        if (correlation[peakIndex] <= MinPeakRatio * secondPeak)
            return null;
        float previous = correlation[peakIndex - 1], next = correlation[peakIndex + 1];
        // The vertex of a parabola through the peak and its neighbours.
        return peakIndex + (next - previous) / (4 * correlation[peakIndex] - 2 * (previous + next));
    }
}
