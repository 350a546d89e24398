namespace Engine;

/// <summary>A shape for any number of images: its distance field, and the style of its edge, glow and shadow. The
/// images share its material.</summary>
public sealed class SdfShape
{
    public const string ShapeTexKey = "_ShapeTex";

    /// <summary>The distance field.</summary>
    public required Sprite Sdf { get; init; }

    public Material Material { get; init; } = new();

    /// <summary>How the field is stretched over an image's rectangle.</summary>
    public GraphicLayoutMode StretchBehavior { get; init; }

    /// <summary>The size of the corners in units, for <see cref="GraphicLayoutMode.NineSlice"/>.</summary>
    public int CornerRadius { get; init; }

    public Vector2 ShadowOffset { get; init; }

    public Falloff FrameEdge { get; init; } = new(0, 1, Colour.White);

    public Falloff InnerGlowEdge { get; init; } = new(0, 8, Colour.White.WithAlpha(0));

    public Falloff DropShadowEdge { get; init; } = new(0, 4, Colour.Clear);

    /// <summary>The field's margin around the shape, relative to the shape's width.</summary>
    public float ExtentRelativeToWidth { get; init; } = 0.25f;

    /// <summary>A hash that is equal for shapes with the same style.</summary>
    public int ContentHash => HashCode.Combine(
        Sdf, StretchBehavior, Material, ShadowOffset.X, ShadowOffset.Y, CornerRadius,

        HashCode.Combine(FrameEdge, InnerGlowEdge, DropShadowEdge));

    public void UpdateMaterial()
    {
        Material.SetTexture(ShapeTexKey, Sdf.Texture);
        WriteEdge("", FrameEdge);
        WriteEdge("Inner", InnerGlowEdge);
        WriteEdge("Shadow", DropShadowEdge);
    }

    /// <summary>Writes an edge to the material. That of the shape itself, without a prefix, has no colour of its
    /// own.</summary>
    private void WriteEdge(string prefix, Falloff edge)
    {
        Material.SetNumber($"_{prefix}Falloff", 1 / MathF.Max(edge.BlurRadius, 1));
        Material.SetNumber($"_{prefix}Cutoff", edge.ExpandOrContract);
        if (prefix.Length > 0)
            Material.SetColour($"_{prefix}Color", edge.Colour);
    }
}
