namespace Engine;

/// <summary>A shape that any number of images have: where its edge is, by a distance field, and how its edge, the glow
/// inside and the shadow look. They all share its material.</summary>
public sealed class SdfShape
{
    public const string ShapeTexKey = "_ShapeTex";

    public required Sprite Sdf { get; init; }

    public Material Material { get; init; } = new();

    /// <summary>How the field is laid over the rectangle of an image.</summary>
    public GraphicLayoutMode StretchBehavior { get; init; }

    /// <summary>The size of the corners that `NineSlice` keeps.</summary>
    public int CornerRadius { get; init; }

    public Vector2 ShadowOffset { get; init; }

    public Falloff FrameEdge { get; init; } = new(0, 1, Colour.White);

    public Falloff InnerGlowEdge { get; init; } = new(0, 8, Colour.White.WithAlpha(0));

    public Falloff DropShadowEdge { get; init; } = new(0, 4, Colour.Clear);

    /// <summary>The room that the field has around the shape, as a fraction of the shape's own width.</summary>
    public float ExtentRelativeToWidth { get; init; } = 0.25f;

    /// <summary>The same for shapes that look the same.</summary>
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

    /// <summary>The shape itself has the colours of its image.</summary>
    private void Write(string prefix, Falloff edge)
    {
        Material.SetNumber($"_{prefix}Falloff", 1 / MathF.Max(edge.BlurRadius, 1));
        Material.SetNumber($"_{prefix}Cutoff", edge.ExpandOrContract);
        if (prefix.Length > 0)
            Material.SetColour($"_{prefix}Color", edge.Colour);
    }
}
