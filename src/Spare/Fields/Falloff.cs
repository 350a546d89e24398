namespace Engine;

/// <summary>A soft edge: its offset, outwards if positive, and its width. Both are relative to the whole shape, so each
/// side gets half of them.</summary>
public readonly record struct Falloff(float ExpandOrContract, float BlurRadius, Colour Colour)
{
    private const float MaxSquaredColourDifference = 1e-10f;

    /// <summary>The distance by which the shape grows.</summary>
    public float Extent => ExpandOrContract + BlurRadius * 0.5f;

    /// <summary>Compares the values, but ignores rounding errors of values that were stored and read.</summary>
    public bool Equals(Falloff other) =>
        IsNear(ExpandOrContract, other.ExpandOrContract) && IsNear(BlurRadius, other.BlurRadius) &&
        Vector4.DistanceSquared(ToVector(Colour), ToVector(other.Colour)) < MaxSquaredColourDifference;

    /// <summary>Returns the hash of the exact values. It may differ for values that count as equal, so soft edges can't
    /// be keys of a dictionary.</summary>
    public override int GetHashCode() => HashCode.Combine(ExpandOrContract, BlurRadius, Colour);

    private static bool IsNear(float a, float b) =>
        MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    private static Vector4 ToVector(Colour colour) => new(colour.R, colour.G, colour.B, colour.A);
}
