namespace Engine;

/// <summary>How round the corners are. More than half the height makes a capsule.</summary>
public readonly record struct Radii(float TopLeft, float TopRight, float BottomRight, float BottomLeft)
{
    public static readonly Radii Capsule = new(1e6f);

    public Radii(float all) : this(all, all, all, all) { }

    public bool IsUniform => TopLeft == TopRight && TopRight == BottomRight && BottomRight == BottomLeft;

    public float Largest => Math.Max(Math.Max(TopLeft, TopRight), Math.Max(BottomRight, BottomLeft));

    public static implicit operator Radii(float all) => new(all);
}
