/*
 * Keeps real and imaginary parts in separate vectors, so that lane n of both forms one number and
 * the operators work lane by lane; a spectrum is an array of these, with four bins per element.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Four complex numbers in vectors, for parallel arithmetic.</summary>
internal readonly struct ComplexVector4(Vector4 real, Vector4 imaginary)
{
    public readonly Vector4 Real = real;
    public readonly Vector4 Imaginary = imaginary;

    /// <summary>The numbers multiplied by -i.</summary>
    public ComplexVector4 TimesMinusI => new(Imaginary, -Real);

    /// <summary>
    /// Multiplying by a conjugate subtracts its phase, which turns two spectra into a
    /// cross-spectrum.
    /// </summary>
    public ComplexVector4 Conjugate => new(Real, -Imaginary);

    /// <summary>
    /// The squared magnitudes, without a root: 3 + 4i gives 25.
    /// </summary>
    public Vector4 Power => Real * Real + Imaginary * Imaginary;

    public static ComplexVector4 operator +(ComplexVector4 a, ComplexVector4 b) =>
        new(a.Real + b.Real, a.Imaginary + b.Imaginary);

    public static ComplexVector4 operator -(ComplexVector4 a, ComplexVector4 b) =>
        new(a.Real - b.Real, a.Imaginary - b.Imaginary);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static ComplexVector4 operator *(ComplexVector4 a, ComplexVector4 b) =>
        new(a.Real * b.Real - a.Imaginary * b.Imaginary, a.Real * b.Imaginary + a.Imaginary * b.Real);

    /// <summary>
    /// Each lane has its own real factor; a positive one changes the magnitude but keeps the phase.
    /// </summary>
    public static ComplexVector4 operator *(Vector4 factors, ComplexVector4 b) =>
        new(factors * b.Real, factors * b.Imaginary);
}
