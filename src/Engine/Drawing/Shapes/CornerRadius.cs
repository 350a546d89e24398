namespace Engine;

/// <summary>The radii of a rectangle's corners. More than half the height makes a capsule.</summary>
public readonly record struct CornerRadius(float TopLeft, float TopRight, float BottomRight, float BottomLeft)
{
    public static readonly CornerRadius Capsule = new(1e6f);

    public CornerRadius(float all) : this(all, all, all, all) { }

    public bool IsUniform => TopLeft == TopRight && TopRight == BottomRight && BottomRight == BottomLeft;

    public float Max => Math.Max(Math.Max(TopLeft, TopRight), Math.Max(BottomRight, BottomLeft));

    public static implicit operator CornerRadius(float all) => new(all);
}
