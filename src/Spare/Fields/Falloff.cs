namespace Engine;

/// <summary>A soft edge: how far it is moved outwards, or inwards where that is negative, and how wide it is. Both
/// measure the whole shape from side to side, so half of them falls to each.</summary>
public readonly record struct Falloff(float ExpandOrContract, float BlurRadius, Colour Colour)
{
    private const float Near = 1e-10f;

    /// <summary>What the shape grows by.</summary>
    public float Extent => ExpandOrContract + BlurRadius * 0.5f;

    /// <summary>But for what rounding does to numbers that were written and read again.</summary>
    public bool Equals(Falloff other) =>
        IsNear(ExpandOrContract, other.ExpandOrContract) && IsNear(BlurRadius, other.BlurRadius) &&
        Vector4.DistanceSquared(ToVector(Colour), ToVector(other.Colour)) < Near;

    public override int GetHashCode() => HashCode.Combine(ExpandOrContract, BlurRadius, Colour);

    private static bool IsNear(float a, float b) =>
        MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    private static Vector4 ToVector(Colour colour) => new(colour.R, colour.G, colour.B, colour.A);
}
