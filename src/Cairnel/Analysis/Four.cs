/*
 * Keeps the real and imaginary parts in separate vectors, so that each operator computes four
 * independent results, lane by lane.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Four complex numbers, which are counted with at once.</summary>
internal readonly struct Four(Vector4 real, Vector4 imaginary)
{
    public readonly Vector4 Real = real, Imaginary = imaginary;

    /// <summary>Turned back by a right angle.</summary>
    public Four Back => new(Imaginary, -Real);

    public Four Conjugate => new(Real, -Imaginary);

    /// <summary>
    /// The squared magnitude in each lane, without a square root: 3 + 4i gives 25.
    /// </summary>
    public Vector4 Power => Real * Real + Imaginary * Imaginary;

    public static Four operator +(Four a, Four b) => new(a.Real + b.Real, a.Imaginary + b.Imaginary);

    public static Four operator -(Four a, Four b) => new(a.Real - b.Real, a.Imaginary - b.Imaginary);

    /// <summary>
    /// In one lane, (1 + 2i)(3 + 4i) gives 3 - 8 = -5 and 4 + 6 = 10.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Four operator *(Four a, Four b) =>
        new(a.Real * b.Real - a.Imaginary * b.Imaginary, a.Real * b.Imaginary + a.Imaginary * b.Real);

    /// <summary>
    /// Each lane has its own real factor, so the phase stays, or turns by half a circle if the
    /// factor is negative.
    /// </summary>
    public static Four operator *(Vector4 factors, Four b) => new(factors * b.Real, factors * b.Imaginary);
}
