using System.Numerics;
using System.Runtime.InteropServices;

namespace Cairnel.Analysis;

/// The lowest part of the discrete Fourier transform of real samples.
///
/// A vector holds neighbouring samples, so each of its lanes is a signal of its own that has every so-many-th sample.
/// All lanes are transformed side by side, whole vectors at a time. Only then they are put together, and that only for
/// the bins that are wanted. Vectors in odd places are taken for the imaginary half of those before them.
internal sealed class RealTransform
{
    private static readonly int s_lanes = Vector<float>.Count;

    private readonly Vector<float>[] _window, _laneCosine, _laneSine;
    private readonly float[] _cosine, _sine;
    private Vector<float>[] _real, _imaginary, _nextReal, _nextImaginary;

    /// <param name="window">What each sample is multiplied with. Its length is a power of two.</param>
    /// <param name="bins">How many are wanted, from the lowest on; up to half the length.</param>
    public RealTransform(float[] window, int bins)
    {
        var length = window.Length;
        var steps = length / (2 * s_lanes);
        if (steps == 0 || !BitOperations.IsPow2(length))
            throw new ArgumentException($"{length} samples are too few, or no power of two.", nameof(window));
        _window = [.. MemoryMarshal.Cast<float, Vector<float>>(window)];
        _real = new Vector<float>[steps];
        _imaginary = new Vector<float>[steps];
        _nextReal = new Vector<float>[steps];
        _nextImaginary = new Vector<float>[steps];
        (_cosine, _sine) = Turns(Math.Max(bins, steps), s_lanes, length);
        _laneCosine = new Vector<float>[bins];
        _laneSine = new Vector<float>[bins];
        for (var bin = 0; bin < bins; bin++)
        {
            var (cosine, sine) = Turns(s_lanes, bin, length);
            (_laneCosine[bin], _laneSine[bin]) = (new(cosine), new(sine));
        }
    }

    /// The squared magnitude of the lowest bins, as many as are wanted.
    public void Power(ReadOnlySpan<float> samples, Span<float> power)
    {
        var vectors = MemoryMarshal.Cast<float, Vector<float>>(samples);
        for (var i = 0; i < _real.Length; i++)
        {
            _real[i] = vectors[2 * i] * _window[2 * i];
            _imaginary[i] = vectors[2 * i + 1] * _window[2 * i + 1];
        }

        for (int groups = _real.Length / 2, run = 1; groups > 0; groups /= 2, run *= 2)
        {
            Pass(groups, run);
            (_real, _nextReal) = (_nextReal, _real);
            (_imaginary, _nextImaginary) = (_nextImaginary, _imaginary);
        }

        for (var bin = 0; bin < power.Length; bin++)
            power[bin] = Power(bin);
    }

    /// One pass of butterflies. It leaves its results in order, so nothing is shuffled at the end.
    private void Pass(int groups, int run)
    {
        var half = groups * run;
        ReadOnlySpan<Vector<float>> real = _real, imaginary = _imaginary;
        for (var group = 0; group < groups; group++)
        {
            // The table has the angles of the whole length at every step of two vectors.
            float cosine = _cosine[2 * group * run], sine = _sine[2 * group * run];
            var from = group * run;
            ReadOnlySpan<Vector<float>> nearReal = real.Slice(from, run), nearImaginary = imaginary.Slice(from, run),
                farReal = real.Slice(from + half, run), farImaginary = imaginary.Slice(from + half, run);
            Span<Vector<float>> sumReal = _nextReal.AsSpan(2 * from, run),
                sumImaginary = _nextImaginary.AsSpan(2 * from, run),
                turnedReal = _nextReal.AsSpan(2 * from + run, run),
                turnedImaginary = _nextImaginary.AsSpan(2 * from + run, run);
            for (var i = 0; i < nearReal.Length; i++)
            {
                Vector<float> a = nearReal[i], b = nearImaginary[i], c = farReal[i], d = farImaginary[i];
                sumReal[i] = a + c;
                sumImaginary[i] = b + d;
                turnedReal[i] = (a - c) * cosine - (b - d) * sine;
                turnedImaginary[i] = (a - c) * sine + (b - d) * cosine;
            }
        }
    }

    private float Power(int bin)
    {
        int near = bin % _real.Length, far = (_real.Length - near) % _real.Length;
        // What was taken for the imaginary half is told from the other one, and turned to its place behind it.
        var (oddReal, oddImaginary) = (_imaginary[near] + _imaginary[far], _real[far] - _real[near]);
        var laneReal = _real[near] + _real[far] + oddReal * _cosine[bin] - oddImaginary * _sine[bin];
        var laneImaginary = _imaginary[near] - _imaginary[far] + oddReal * _sine[bin] + oddImaginary * _cosine[bin];
        var real = Vector.Sum(laneReal * _laneCosine[bin] - laneImaginary * _laneSine[bin]) / 2;
        var imaginary = Vector.Sum(laneReal * _laneSine[bin] + laneImaginary * _laneCosine[bin]) / 2;
        return real * real + imaginary * imaginary;
    }

    /// How far a wave turns back over 0, 1, 2 … times so many samples, if it turns once in the whole length.
    private static (float[] Cosine, float[] Sine) Turns(int count, int samples, int length)
    {
        var (cosine, sine) = (new float[count], new float[count]);
        for (var i = 0; i < count; i++)
            (sine[i], cosine[i]) = ((float, float))Math.SinCos(-2 * Math.PI * ((long)i * samples % length) / length);
        return (cosine, sine);
    }
}
