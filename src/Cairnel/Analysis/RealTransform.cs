using System.Numerics;
using System.Runtime.InteropServices;

namespace Cairnel.Analysis;

/// The discrete Fourier transform of real samples. Neighbouring samples are taken for the two halves of complex
/// numbers, so that a transform of half the length does the work.
internal sealed class RealTransform
{
    private readonly int _half;
    private readonly float[] _cosine, _sine;
    private float[] _real, _imaginary, _nextReal, _nextImaginary;

    /// <param name="length">How many samples one transform takes; a power of two.</param>
    public RealTransform(int length)
    {
        if (length < 4 || !BitOperations.IsPow2(length))
            throw new ArgumentOutOfRangeException(nameof(length), length, "not a power of two");
        _half = length / 2;
        _cosine = new float[_half];
        _sine = new float[_half];
        for (var i = 0; i < _half; i++)
            (_sine[i], _cosine[i]) = ((float, float))Math.SinCos(-2 * Math.PI * i / length);
        _real = new float[_half];
        _imaginary = new float[_half];
        _nextReal = new float[_half];
        _nextImaginary = new float[_half];
    }

    /// The squared magnitude of the lowest bins, as many as asked for, up to half the length.
    public void Power(ReadOnlySpan<float> samples, Span<float> power)
    {
        Transform(samples);
        for (var i = 0; i < power.Length; i++)
        {
            var (real, imaginary) = Bin(i);
            power[i] = real * real + imaginary * imaginary;
        }
    }

    /// The lowest bins, as many as asked for, up to half the length.
    public void Spread(ReadOnlySpan<float> samples, Span<Complex> bins)
    {
        Transform(samples);
        for (var i = 0; i < bins.Length; i++)
        {
            var (real, imaginary) = Bin(i);
            bins[i] = new(real, imaginary);
        }
    }

    /// The samples that have these lowest bins, and nothing in the others.
    public void Back(ReadOnlySpan<Complex> bins, Span<float> samples)
    {
        // The difference between the two halves of a bin, spread once more, is the way back.
        samples.Clear();
        samples[0] = (float)bins[0].Real;
        for (var i = 1; i < bins.Length; i++)
        {
            samples[i] = (float)(bins[i].Real - bins[i].Imaginary);
            samples[^i] = (float)(bins[i].Real + bins[i].Imaginary);
        }

        Transform(samples);
        var scale = 1f / samples.Length;
        samples[0] = scale * (_real[0] + _imaginary[0]);
        samples[_half] = scale * (_real[0] - _imaginary[0]);
        for (var i = 1; i < _half; i++)
        {
            var (real, imaginary) = Bin(i);
            samples[i] = scale * (real - imaginary);
            samples[^i] = scale * (real + imaginary);
        }
    }

    private void Transform(ReadOnlySpan<float> samples)
    {
        for (var i = 0; i < _half; i++)
        {
            _real[i] = samples[2 * i];
            _imaginary[i] = samples[2 * i + 1];
        }
        for (int groups = _half / 2, run = 1; groups > 0; groups /= 2, run *= 2)
        {
            Pass(groups, run);
            (_real, _nextReal) = (_nextReal, _real);
            (_imaginary, _nextImaginary) = (_nextImaginary, _imaginary);
        }
    }

    /// One pass of butterflies. It leaves its results in order, so nothing is shuffled at the end.
    private void Pass(int groups, int run)
    {
        var far = groups * run;
        for (var group = 0; group < groups; group++)
        {
            float cosine = _cosine[2 * group * run], sine = _sine[2 * group * run];
            int from = group * run, to = 2 * from, i = 0;
            if (run >= Vector<float>.Count)
                i = PassVectors(from, from + far, to, run, cosine, sine);
            for (; i < run; i++)
            {
                float a = _real[from + i], b = _imaginary[from + i];
                float c = _real[from + far + i], d = _imaginary[from + far + i];
                _nextReal[to + i] = a + c;
                _nextImaginary[to + i] = b + d;
                _nextReal[to + run + i] = (a - c) * cosine - (b - d) * sine;
                _nextImaginary[to + run + i] = (a - c) * sine + (b - d) * cosine;
            }
        }
    }

    private int PassVectors(int near, int far, int to, int run, float cosine, float sine)
    {
        var nearReal = Vectors(_real, near, run);
        var nearImaginary = Vectors(_imaginary, near, run);
        var farReal = Vectors(_real, far, run);
        var farImaginary = Vectors(_imaginary, far, run);
        var sumReal = Vectors(_nextReal, to, run);
        var sumImaginary = Vectors(_nextImaginary, to, run);
        var turnedReal = Vectors(_nextReal, to + run, run);
        var turnedImaginary = Vectors(_nextImaginary, to + run, run);
        for (var i = 0; i < nearReal.Length; i++)
        {
            var real = nearReal[i] - farReal[i];
            var imaginary = nearImaginary[i] - farImaginary[i];
            sumReal[i] = nearReal[i] + farReal[i];
            sumImaginary[i] = nearImaginary[i] + farImaginary[i];
            turnedReal[i] = real * cosine - imaginary * sine;
            turnedImaginary[i] = real * sine + imaginary * cosine;
        }
        return nearReal.Length * Vector<float>.Count;
    }

    private static Span<Vector<float>> Vectors(float[] values, int start, int count) =>
        MemoryMarshal.Cast<float, Vector<float>>(values.AsSpan(start, count));

    private (float Real, float Imaginary) Bin(int i)
    {
        var far = (_half - i) % _half;
        var evenReal = (_real[i] + _real[far]) / 2;
        var evenImaginary = (_imaginary[i] - _imaginary[far]) / 2;
        var oddReal = (_imaginary[i] + _imaginary[far]) / 2;
        var oddImaginary = (_real[far] - _real[i]) / 2;
        return (evenReal + oddReal * _cosine[i] - oddImaginary * _sine[i],
            evenImaginary + oddReal * _sine[i] + oddImaginary * _cosine[i]);
    }
}
