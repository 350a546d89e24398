using Orvo.Core.Extensions;

namespace Tamsil.Graphics;

/// <summary>How a polygon is divided into triangles.</summary>
public enum FillMethod
{
    None = 0,

    /// <summary>For convex shapes.</summary>
    TriangleFan = 1,

    /// <summary>For all shapes, also concave ones. Slower.</summary>
    Complex = 2,
}

/// <summary>Draws a polygon whose points depend on the rectangle's size, with a fill, an outline and an image on
/// both.</summary>
public sealed class PathUI : MeshGraphic
{
    /// <summary>Scales points, then rotates and moves them.</summary>
    public readonly record struct PolygonTransform(Quaternion Rotation, Vector2 Scale, Vector2 Offset)
    {
        public static readonly PolygonTransform Identity = new(Quaternion.Identity, Vector2.One, Vector2.Zero);

        public Vector2 Rotate(Vector2 point) => Vector2.Transform(point, Rotation);
    }

    public FillMethod FillMethod { get; set => SetAndRebuild(out field, value); } = FillMethod.TriangleFan;

    public Colour FillTint { get; set => SetAndRebuild(out field, value); } = Colour.White;

    public Colour StrokeTint { get; set => SetAndRebuild(out field, value); } = Colour.White;

    public Colour TintStrokeOuterEdge { get; set => SetAndRebuild(out field, value); } = Colour.White;

    public Colour TintStrokeInnerEdge { get; set => SetAndRebuild(out field, value); } = Colour.White;

    public float StrokeWidth { get; set => SetAndRebuild(out field, value); }

    /// <summary>The position of the outline relative to clockwise points: outside of them with 1, inside with
    /// 0.</summary>
    public float StrokeExtrusion { get; set => SetAndRebuild(out field, value); } = 1;

    /// <summary>Transforms the polygon about the rectangle's pivot.</summary>
    public PolygonTransform PolygonXfm { get; set => SetAndRebuild(out field, value); } = PolygonTransform.Identity;

    public Sprite? Image { get; set => SetAndRebuild(out field, value); }

    public PolygonTransform ImageXfm { get; set => SetAndRebuild(out field, value); } = PolygonTransform.Identity;

    /// <summary>The points: z and w are fractions of the rectangle's size from its lower left corner, x and y are
    /// offsets.</summary>
    public IReadOnlyList<Vector4> Points
    {
        get;
        set => SetAndRebuild(out field, [.. value]);
    } = [new(0, 0, 0, 0), new(0, 0, 0, 1), new(0, 0, 1, 1), new(0, 0, 1, 0)];

    /// <summary>The colours of the points. If there are fewer colours than points, they are repeated.</summary>
    public IReadOnlyList<Colour> TintPoint { get; set => SetAndRebuild(out field, value); } = [];

    protected override Texture? MainTexture => Image?.Texture;

    protected override void Fill(Mesh mesh)
    {
        Vector4[] points = [.. Points.Distinct()];
        Colour[] colours =
        [
            .. points.Select(
                (_, i) => TintPoint.Count == 0 ? Colour : Colour.Multiply(TintPoint[i % TintPoint.Count])),
        ];
        var inside = Path.PopulateStroke(
            mesh, points.Select(ToPosition), Tinted(StrokeTint), StrokeExtrusion, StrokeWidth, TintStrokeInnerEdge,
            TintStrokeOuterEdge);
        if (FillTint.A > 0)
            FillInside(mesh, inside, Tinted(FillTint));
        if (Image is not null)
            MapImage(mesh, Image);

        IEnumerable<Colour32> Tinted(Colour tint) => colours.Select(colour => (Colour32)colour.Multiply(tint));
    }

    private Vector2 ToPosition(Vector4 point)
    {
        var position = Rect.Min + point.AsVector2() + new Vector2(point.Z, point.W) * Rect.Size;
        return PolygonXfm.Offset + PolygonXfm.Rotate(position * PolygonXfm.Scale);
    }

    private void FillInside(Mesh mesh, Vector2[] corners, IEnumerable<Colour32> colours)
    {
        switch (FillMethod)
        {
            case FillMethod.None:
                break;
            case FillMethod.TriangleFan:
                Path.PopulateTriangleFan(mesh, corners, colours);
                break;
            case FillMethod.Complex:
                Path.PopulateEarCut(mesh, corners, colours);
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(FillMethod), FillMethod, null);
        }
    }

    /// <summary>Maps the image to the mesh: centred, not stretched, and covering everything.</summary>
    private void MapImage(Mesh mesh, Sprite image)
    {
        var min = new Vector2(float.MaxValue);
        var max = new Vector2(float.MinValue);
        foreach (var vertex in mesh.Vertices)
        {
            min = Vector2.Min(min, vertex.Position.AsVector2());
            max = Vector2.Max(max, vertex.Position.AsVector2());
        }
        var span = max - min;
        if (span.X <= 0 || span.Y <= 0)
            return;
        var part = image.Part;
        var aspect = part.Width / part.Height;
        var covered = aspect > span.X / span.Y
            ? new Vector2(span.Y * aspect, span.Y)
            : new Vector2(span.X, span.X / aspect);
        var pixelsPerUnit = part.Size / (covered * ImageXfm.Scale);
        var centre = new Vector2(part.X, part.Y) + part.Size * (new Vector2(0.5f) - ImageXfm.Offset);
        Vector2 size = new(image.Texture.Width, image.Texture.Height);
        for (var i = 0; i < mesh.Vertices.Count; i++)
        {
            var vertex = mesh.Vertices[i];
            var position = ImageXfm.Rotate(vertex.Position.AsVector2() - (min + max) / 2);
            mesh.Vertices[i] = vertex with { Uv0 = new((centre + pixelsPerUnit * position) / size, 0, 0) };
        }
    }

    private void SetAndRebuild<T>(out T field, T value)
    {
        field = value;
        InvalidateMesh();
    }
}
