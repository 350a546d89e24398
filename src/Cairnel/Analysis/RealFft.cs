using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Cairnel.Analysis;

/// <summary>A fast Fourier transform of real samples. It treats each pair of samples as one complex number, which
/// halves the length, and computes four numbers at once with radix 4.</summary>
internal sealed class RealFft
{
    private readonly int _halfLength;
    private readonly float[] _cosine;
    private readonly float[] _sine;
    private float[] _real;
    private float[] _imaginary;
    private float[] _nextReal;
    private float[] _nextImaginary;

    /// <param name="length">The number of samples: twice a power of four, at least 32.</param>
    public RealFft(int length)
    {
        if (length < 32 || !BitOperations.IsPow2(length) || BitOperations.Log2((uint)length) % 2 == 0)
            throw new ArgumentOutOfRangeException(nameof(length), length, "not twice a power of four");
        _halfLength = length / 2;
        _cosine = new float[_halfLength];
        _sine = new float[_halfLength];
        for (var i = 0; i < _halfLength; i++)
            (_sine[i], _cosine[i]) = ((float, float))Math.SinCos(-2 * Math.PI * i / length);
        _real = new float[_halfLength];
        _imaginary = new float[_halfLength];
        _nextReal = new float[_halfLength];
        _nextImaginary = new float[_halfLength];
    }

    /// <summary>Computes the power of the lowest bins, up to half the length.</summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public void ComputePower(ReadOnlySpan<float> samples, Span<float> power)
    {
        var (real, imaginary) = Transform(samples, power.Length);
        for (var i = 0; i < power.Length; i++)
            power[i] = real[i] * real[i] + imaginary[i] * imaginary[i];
    }

    /// <summary>Computes the lowest bins, up to half the length.</summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public void Forward(ReadOnlySpan<float> samples, Span<ComplexVector4> bins)
    {
        var (real, imaginary) = Transform(samples, 4 * bins.Length);
        ComplexArray array = new(real, imaginary);
        for (var i = 0; i < bins.Length; i++)
            bins[i] = array[i];
    }

    /// <summary>Computes the samples from the lowest bins. All others are 0.</summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public void Inverse(ReadOnlySpan<ComplexVector4> bins, Span<float> samples)
    {
        // The inverse is a forward transform of the difference between the real and the imaginary parts.
        samples.Clear();
        samples[0] = bins[0].Real.X;
        for (var i = 1; i < 4 * bins.Length; i++)
        {
            var (real, imaginary) = (bins[i / 4].Real[i % 4], bins[i / 4].Imaginary[i % 4]);
            samples[i] = real - imaginary;
            samples[^i] = real + imaginary;
        }

        var (reals, imaginaries) = Transform(samples, _halfLength);
        var scale = 1f / samples.Length;
        samples[0] = scale * reals[0];
        // The middle bin isn't among the results. It is computed from the transform before UnpackBins.
        samples[_halfLength] = scale * (_real[0] - _imaginary[0]);
        for (var i = 1; i < _halfLength; i++)
        {
            samples[i] = scale * (reals[i] - imaginaries[i]);
            samples[^i] = scale * (reals[i] + imaginaries[i]);
        }
    }

    /// <returns>The lowest bins, valid until the next transform.</returns>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private (float[] Real, float[] Imaginary) Transform(ReadOnlySpan<float> samples, int bins)
    {
        var (real, imaginary) = (_real, _imaginary);
        for (var i = 0; i < real.Length; i++)
            (real[i], imaginary[i]) = (samples[2 * i], samples[2 * i + 1]);
        for (var stride = 1; stride < _halfLength; stride *= 4)
        {
            if (stride == 1)
                RunFirstPass();
            else
                RunLaterPass(stride);
            (_real, _nextReal) = (_nextReal, _real);
            (_imaginary, _nextImaginary) = (_nextImaginary, _imaginary);
        }

        UnpackBins(bins);
        return (_nextReal, _nextImaginary);
    }

    /// <summary>Runs the first pass, which combines single numbers, and transposes the results into groups of four for
    /// the later passes.</summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void RunFirstPass()
    {
        var input = new ComplexArray(_real, _imaginary);
        var nextReal = MemoryMarshal.Cast<float, Matrix4x4>(_nextReal.AsSpan());
        var nextImaginary = MemoryMarshal.Cast<float, Matrix4x4>(_nextImaginary.AsSpan());
        for (var i = 0; i < nextReal.Length; i++)
        {
            var index = 8 * i;
            ComplexVector4 twiddle = new(
                new(_cosine[index], _cosine[index + 2], _cosine[index + 4], _cosine[index + 6]),
                new(_sine[index], _sine[index + 2], _sine[index + 4], _sine[index + 6]));
            var (a, b, c, d) = input.Butterfly(i, twiddle);
            nextReal[i] = Matrix4x4.Transpose(Matrix4x4.Create(a.Real, b.Real, c.Real, d.Real));
            nextImaginary[i] =
                Matrix4x4.Transpose(Matrix4x4.Create(a.Imaginary, b.Imaginary, c.Imaginary, d.Imaginary));
        }
    }

    /// <summary>Runs a later pass, which combines groups of <paramref name="stride"/> numbers. The results are in
    /// order, so no bit reversal is needed.</summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void RunLaterPass(int stride)
    {
        ComplexArray source = new(_real, _imaginary), target = new(_nextReal, _nextImaginary);
        var length = stride / 4;
        for (var start = 0; start < _halfLength / 16; start += length)
        {
            ComplexVector4 twiddle = new(new(_cosine[8 * start]), new(_sine[8 * start]));
            for (var i = 0; i < length; i++)
            {
                var index = 4 * start + i;
                (target[index], target[index + length], target[index + 2 * length], target[index + 3 * length]) =
                    source.Butterfly(start + i, twiddle);
            }
        }
    }

    [MethodImpl(VectorMath.AtFullSpeed)]
    private void UnpackBins(int bins)
    {
        var (real, imaginary, cosine, sine) = (_real, _imaginary, _cosine, _sine);
        var (nextReal, nextImaginary) = (_nextReal, _nextImaginary);
        for (var i = 0; i < bins; i++)
        {
            var mirrored = i == 0 ? 0 : real.Length - i;
            var evenReal = (real[i] + real[mirrored]) / 2;
            var evenImaginary = (imaginary[i] - imaginary[mirrored]) / 2;
            var oddReal = (imaginary[i] + imaginary[mirrored]) / 2;
            var oddImaginary = (real[mirrored] - real[i]) / 2;
            nextReal[i] = evenReal + oddReal * cosine[i] - oddImaginary * sine[i];
            nextImaginary[i] = evenImaginary + oddReal * sine[i] + oddImaginary * cosine[i];
        }
    }

    /// <summary>Reads and writes complex numbers in groups of four. Their parts are in separate arrays.</summary>
    private readonly ref struct ComplexArray(float[] real, float[] imaginary)
    {
        private readonly Span<Vector4> _real = MemoryMarshal.Cast<float, Vector4>(real.AsSpan());
        private readonly Span<Vector4> _imaginary = MemoryMarshal.Cast<float, Vector4>(imaginary.AsSpan());

        public ComplexVector4 this[int i]
        {
            get => new(_real[i], _imaginary[i]);
            set => (_real[i], _imaginary[i]) = (value.Real, value.Imaginary);
        }

        /// <summary>Combines one number from each quarter of the array, in a radix-4 butterfly.</summary>
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public (ComplexVector4 A, ComplexVector4 B, ComplexVector4 C, ComplexVector4 D) Butterfly(
            int i, ComplexVector4 twiddle)
        {
            var quarter = _real.Length / 4;
            ComplexVector4 a = this[i], b = this[i + quarter], c = this[i + 2 * quarter], d = this[i + 3 * quarter];
            ComplexVector4 even = a + c, odd = b + d, evenDifference = a - c, oddDifference = (b - d).TimesMinusI;
            var twiddleSquared = twiddle * twiddle;
            return (even + odd, (evenDifference + oddDifference) * twiddle, (even - odd) * twiddleSquared,
                (evenDifference - oddDifference) * twiddleSquared * twiddle);
        }
    }
}
