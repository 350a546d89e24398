/*
 * Sums, compares, multiplies and accumulates float spans in steps of one hardware vector. Each
 * method views its spans as vectors without copying, works through the whole vectors, then handles
 * the remaining elements one by one, so any length is allowed, including zero. No state is kept
 * between calls.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Cairnel.Analysis;

/// <summary>Vectorised arithmetic on arrays.</summary>
public static class VectorMath
{
    /// <summary>Compiles a method with full optimisation at once, since the first string should be recognised without
    /// delay.</summary>
    public const MethodImplOptions AtFullSpeed = MethodImplOptions.AggressiveOptimization;

    [MethodImpl(AtFullSpeed)]
    public static float Sum(ReadOnlySpan<float> values)
    {
        var vectors = Vectors(values);
        var sums = Vector<float>.Zero;
        foreach (var vector in vectors)
            sums += vector;
        var sum = Vector.Sum(sums);
        // The tail starts after the last whole vector: with 8 lanes and 19 values, two vectors
        // cover 0 to 15, and this loop adds 16 to 18.
        foreach (var value in values[(vectors.Length * Vector<float>.Count)..])
            sum += value;
        return sum;
    }

    /// <summary>Returns the highest value, or 0 if all are negative.</summary>
    [MethodImpl(AtFullSpeed)]
    public static float Max(ReadOnlySpan<float> values)
    {
        var vectors = Vectors(values);
        // Starting from zero is what makes 0 the lowest possible result, also for an empty span.
        var highest = Vector<float>.Zero;
        foreach (var vector in vectors)
            highest = Vector.Max(highest, vector);
        var result = 0f;
        for (var i = 0; i < Vector<float>.Count; i++)
            result = Math.Max(result, highest[i]);
        foreach (var value in values[(vectors.Length * Vector<float>.Count)..])
            result = Math.Max(result, value);
        return result;
    }

    /// <summary>Returns the dot product of two arrays.</summary>
    [MethodImpl(AtFullSpeed)]
    public static float Dot(ReadOnlySpan<float> a, ReadOnlySpan<float> b)
    {
        // The length of a decides. A longer b is cut off, while a shorter one throws, either in
        // this slice or in the loop over the tail.
        ReadOnlySpan<Vector<float>> vectorsA = Vectors(a), vectorsB = Vectors(b)[..vectorsA.Length];
        var sums = Vector<float>.Zero;
        for (var i = 0; i < vectorsA.Length; i++)
            sums += vectorsA[i] * vectorsB[i];
        var sum = Vector.Sum(sums);
        for (var i = vectorsA.Length * Vector<float>.Count; i < a.Length; i++)
            sum += a[i] * b[i];
        return sum;
    }

    /// <summary>Adds a multiple of another array.</summary>
    [MethodImpl(AtFullSpeed)]
    public static void AddScaled(Span<float> values, ReadOnlySpan<float> addend, float factor)
    {
        // Cast directly, since the results are written through this view into the caller's values.
        var vectors = MemoryMarshal.Cast<float, Vector<float>>(values);
        var addendVectors = Vectors(addend)[..vectors.Length];
        for (var i = 0; i < vectors.Length; i++)
            vectors[i] += factor * addendVectors[i];
        for (var i = vectors.Length * Vector<float>.Count; i < values.Length; i++)
            values[i] += factor * addend[i];
    }

    /// <summary>Multiplies two arrays element by element.</summary>
    [MethodImpl(AtFullSpeed)]
    public static void Multiply(ReadOnlySpan<float> a, ReadOnlySpan<float> b, Span<float> products)
    {
        // The length of products decides, so a and b must be at least as long. Products may be the
        // same span as a or b, because each element is read before it is overwritten, but not a
        // shifted overlap.
        var vectors = MemoryMarshal.Cast<float, Vector<float>>(products);
        ReadOnlySpan<Vector<float>> vectorsA = Vectors(a)[..vectors.Length], vectorsB = Vectors(b)[..vectors.Length];
        for (var i = 0; i < vectors.Length; i++)
            vectors[i] = vectorsA[i] * vectorsB[i];
        for (var i = vectors.Length * Vector<float>.Count; i < products.Length; i++)
            products[i] = a[i] * b[i];
    }

    /// <summary>
    /// The cast drops an incomplete last vector, so callers must process those elements themselves.
    /// </summary>
    private static ReadOnlySpan<Vector<float>> Vectors(ReadOnlySpan<float> values) =>
        MemoryMarshal.Cast<float, Vector<float>>(values);
}
