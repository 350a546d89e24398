namespace Engine;

/// A shape that any number of images have: where its edge is, by a distance field, and how its edge, the glow inside
/// and the shadow look. They all share its material.
public sealed class SdfShape
{
    public const string ShapeTexKey = "_ShapeTex";

    public required Sprite Sdf { get; init; }

    public Material Material { get; init; } = new();

    /// How the field is laid over the rectangle of an image.
    public GraphicLayoutMode StretchBehavior { get; init; }

    /// The size of the corners that `NineSlice` keeps.
    public int CornerRadius { get; init; }

    public Vector2 ShadowOffset { get; init; }

    public Falloff FrameEdge { get; init; } = new(0, 1, Colour.White);

    public Falloff InnerGlowEdge { get; init; } = new(0, 8, Colour.White.WithAlpha(0));

    public Falloff DropShadowEdge { get; init; } = new(0, 4, Colour.Clear);

    /// The room that the field has around the shape, as a fraction of the shape's own width.
    public float ExtentRelativeToWidth { get; init; } = 0.25f;

    /// The same for shapes that look the same.
    public int ContentHash => HashCode.Combine(
        Sdf, StretchBehavior, Material, ShadowOffset.X, ShadowOffset.Y, CornerRadius,
        HashCode.Combine(FrameEdge, InnerGlowEdge, DropShadowEdge));

    public void UpdateMaterial()
    {
        Material.SetTexture(ShapeTexKey, Sdf.Texture);
        Write("", FrameEdge);
        Write("Inner", InnerGlowEdge);
        Write("Shadow", DropShadowEdge);
    }

    /// The shape itself has the colours of its image.
    private void Write(string prefix, Falloff edge)
    {
        Material.SetNumber($"_{prefix}Falloff", 1 / MathF.Max(edge.BlurRadius, 1));
        Material.SetNumber($"_{prefix}Cutoff", edge.ExpandOrContract);
        if (prefix.Length > 0)
            Material.SetColour($"_{prefix}Color", edge.Colour);
    }
}
