using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Finds music in what is heard while an instrument is louder. It compares mostly phases, so that the loud
/// tones of the instrument hardly count.</summary>
/// <param name="windowSamples">The number of samples that are compared.</param>
/// <param name="rate">The sample rate.</param>
/// <param name="maxHertz">The highest frequency that is compared.</param>
internal sealed class PhaseMatcher(int windowSamples, float rate, double maxHertz)
{
    /// <summary>The lowest frequency that is compared, since small loudspeakers play nothing below it.</summary>
    private const double MinHertz = 120;

    private readonly RealFft _transform = new(2 * windowSamples);
    private readonly float[] _window = Window.Hann(windowSamples);
    private readonly float[] _samples = new float[2 * windowSamples];
    private readonly ComplexVector4[] _heardBins = new ComplexVector4[CountBins(windowSamples, rate, maxHertz)];
    private readonly ComplexVector4[] _expectedBins = new ComplexVector4[CountBins(windowSamples, rate, maxHertz)];
    private readonly int _lowestBin = CountBins(windowSamples, rate, MinHertz);

    /// <summary>Returns how well the phases match, from -1 to 1. It is about 0 if the music is heard at another
    /// time.</summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public double Match(ReadOnlySpan<float> heard, ReadOnlySpan<float> expected)
    {
        Transform(heard, _heardBins);
        Transform(expected, _expectedBins);
        Vector4 common = default, total = default;
        for (var bin = _lowestBin; bin < _heardBins.Length; bin++)
        {
            var (a, b) = (_heardBins[bin], _expectedBins[bin]);
            var weight = Vector4.One / (a.Power + b.Power + new Vector4(PeakList.SilentPower));
            common += weight * (a.Real * b.Real + a.Imaginary * b.Imaginary);
            total += weight * Vector4.SquareRoot(a.Power * b.Power);
        }

        return Vector4.Dot(common, Vector4.One) / (Vector4.Dot(total, Vector4.One) + PeakList.SilentPower);
    }

    /// <summary>Finds the delay at which the phases match best, in samples.</summary>
    /// <param name="heard">The samples that are heard.</param>
    /// <param name="expected">Twice as many samples of the music.</param>
    /// <param name="longDelayPenalty">By how much a match at the maximum delay is reduced.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public int FindDelay(ReadOnlySpan<float> heard, ReadOnlySpan<float> expected, float longDelayPenalty)
    {
        _samples.AsSpan(..windowSamples).Clear();
        heard.CopyTo(_samples.AsSpan(windowSamples));
        _transform.Forward(_samples, _heardBins);
        _transform.Forward(expected, _expectedBins);
        _heardBins.AsSpan(.._lowestBin).Clear();
        for (var bin = _lowestBin; bin < _heardBins.Length; bin++)
        {
            // There is twice as much of the expected music.
            var power = _heardBins[bin].Power + 0.5f * _expectedBins[bin].Power + new Vector4(PeakList.SilentPower);
            _heardBins[bin] = Vector4.One / power * (_heardBins[bin] * _expectedBins[bin].Conjugate);
        }

        _transform.Inverse(_heardBins, _samples);
        var bestDelay = 1;
        for (var delay = 1; delay < windowSamples; delay++)
        {
            _samples[delay] *= 1 - longDelayPenalty * delay / windowSamples;
            if (_samples[delay] > _samples[bestDelay])
                bestDelay = delay;
        }

        return bestDelay;
    }

    /// <summary>Returns the number of vectors of four bins up to a frequency.</summary>
    private static int CountBins(int windowSamples, float rate, double hertz) =>
        (int)(hertz / rate * 2 * windowSamples / 4);

    private void Transform(ReadOnlySpan<float> samples, ComplexVector4[] bins)
    {
        VectorMath.Multiply(samples, _window, _samples.AsSpan(..windowSamples));
        _samples.AsSpan(windowSamples).Clear();
        _transform.Forward(_samples, bins);
    }
}
