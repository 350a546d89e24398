using SkiaSharp;

namespace Engine;

/// <summary>A picture or colour in the shape of a distance field, with a soft edge, an inner glow and a shadow. What
/// differs between images is in their triangles, and everything else in the material of the shape.</summary>
public sealed class SdfImage : MeshGraphic
{
    private static readonly SKPaint Paint = new();

    private RenderedSdfImage? _picture;

    /// <summary>The scale and the style for which the picture was drawn.</summary>
    private (Vector2 Scale, int Version) _pictureKey;

    public SdfShape? Shape
    {
        get;
        set
        {
            field = value;
            value?.UpdateMaterial();
            InvalidateMesh();
        }
    }

    public Sprite? Image { get; set => SetAndRebuild(ref field, value); }

    public GraphicLayoutMode ImageStretchingBehavior { get; set => SetAndRebuild(ref field, value); }

    public GraphicLayoutMode ShapeStretching => Shape?.StretchBehavior ?? default;

    public Vector2 ShadowOffset => Shape?.ShadowOffset ?? default;

    public float CornerRadius => Shape?.CornerRadius ?? 0;

    /// <summary>Whether the image has a material of its own instead of the shape's.</summary>
    public bool HasMaterialOverride => Material is not null;

    protected override Texture? MainTexture => Image?.Texture;

    protected override int StyleVersion =>
        base.StyleVersion + (Shape is null ? 0 : Shape.Material.Version + Shape.Sdf.Texture.Version);

    protected override void Fill(Mesh mesh)
    {
        if (Rect.Width > 0 && Rect.Height > 0)
            SdfMeshBuilder.Fill(mesh, this);
    }

    /// <summary>Draws the cached picture, even if the image has moved. If it was rotated, the picture only becomes a
    /// little softer.</summary>
    protected override void Draw(in DrawArea area)
    {
        var material = Material ?? Shape?.Material;
        if (material?.GetTexture(SdfShape.ShapeTexKey)?.GetImage(0) is not { } field)
        {
            base.Draw(area);
            return;
        }

        if (Mesh.Triangles.Count == 0 || MainTexture is { Exists: false })
            return;
        var matrix = area.Canvas.TotalMatrix;
        Vector2 scale = new(
            new Vector2(matrix.ScaleX, matrix.SkewY).Length(), new Vector2(matrix.SkewX, matrix.ScaleY).Length());
        var key = (scale, StyleVersion);
        if (_picture is null || _pictureKey != key)
        {
            DisposePicture();
            _picture = new(this, material, field, scale);
            _pictureKey = key;
        }

        Paint.ColorF = new SKColorF(0, 0, 0, area.Alpha);
        _picture.Draw(area.Canvas, Paint);
    }

    private protected override void DisposePicture()
    {
        base.DisposePicture();
        _picture?.Dispose();
        _picture = null;
    }

    private void SetAndRebuild<T>(ref T member, T value)
    {
        if (EqualityComparer<T>.Default.Equals(member, value))
            return;
        member = value;
        InvalidateMesh();
    }
}
