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
    public static float Sum(ReadOnlySpan<float> row)
    {
        var vectors = Vectors(row);
        var sums = Vector<float>.Zero;
        foreach (var vector in vectors)
            sums += vector;
        var sum = Vector.Sum(sums);
        foreach (var value in row[(vectors.Length * Vector<float>.Count)..])
            sum += value;
        return sum;
    }

    /// <summary>The highest value, at least 0.</summary>
    [MethodImpl(AtFullSpeed)]
    public static float Max(ReadOnlySpan<float> row)
    {
        var vectors = Vectors(row);
        var highest = Vector<float>.Zero;
        foreach (var vector in vectors)
            highest = Vector.Max(highest, vector);
        var result = 0f;
        for (var i = 0; i < Vector<float>.Count; i++)
            result = Math.Max(result, highest[i]);
        foreach (var value in row[(vectors.Length * Vector<float>.Count)..])
            result = Math.Max(result, value);
        return result;
    }

    /// <summary>The dot product of two arrays.</summary>
    [MethodImpl(AtFullSpeed)]
    public static float Dot(ReadOnlySpan<float> one, ReadOnlySpan<float> other)
    {
        ReadOnlySpan<Vector<float>> ones = Vectors(one), others = Vectors(other)[..ones.Length];
        var sums = Vector<float>.Zero;
        for (var i = 0; i < ones.Length; i++)
            sums += ones[i] * others[i];
        var sum = Vector.Sum(sums);
        for (var i = ones.Length * Vector<float>.Count; i < one.Length; i++)
            sum += one[i] * other[i];
        return sum;
    }

    /// <summary>Adds a multiple of another array.</summary>
    [MethodImpl(AtFullSpeed)]
    public static void AddScaled(Span<float> row, ReadOnlySpan<float> other, float factor)
    {
        var vectors = MemoryMarshal.Cast<float, Vector<float>>(row);
        var others = Vectors(other)[..vectors.Length];
        for (var i = 0; i < vectors.Length; i++)
            vectors[i] += factor * others[i];
        for (var i = vectors.Length * Vector<float>.Count; i < row.Length; i++)
            row[i] += factor * other[i];
    }

    /// <summary>Multiplies two arrays element by element.</summary>
    [MethodImpl(AtFullSpeed)]
    public static void Multiply(ReadOnlySpan<float> one, ReadOnlySpan<float> other, Span<float> products)
    {
        var vectors = MemoryMarshal.Cast<float, Vector<float>>(products);
        ReadOnlySpan<Vector<float>> ones = Vectors(one)[..vectors.Length], others = Vectors(other)[..vectors.Length];
        for (var i = 0; i < vectors.Length; i++)
            vectors[i] = ones[i] * others[i];
        for (var i = vectors.Length * Vector<float>.Count; i < products.Length; i++)
            products[i] = one[i] * other[i];
    }

    private static ReadOnlySpan<Vector<float>> Vectors(ReadOnlySpan<float> row) =>
        MemoryMarshal.Cast<float, Vector<float>>(row);
}
