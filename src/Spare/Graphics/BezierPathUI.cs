using Orvo.Core.Extensions;

namespace Tamsil.Graphics;

/// <summary>Draws a brush stroke along a curve: a repeated image, whose colour changes on the way. The texture has to
/// repeat.</summary>
public sealed class BezierPathUI : MeshGraphic
{
    /// <summary>The points: a point and its control point, then alternately a control point and a point: P0 C0 C1 P1 C2
    /// P2 C3 P3…</summary>
    public IReadOnlyList<Vector2> Points
    {
        get;
        set => SetAndRebuild(out field, [.. value]);
    } = [Vector2.Zero, Vector2.UnitX, Vector2.UnitY, Vector2.One];

    public float StrokeThickness { get; set => SetAndRebuild(out field, value); }

    /// <summary>The offset of the stroke to the left of the curve.</summary>
    public float StrokeExtrusion { get; set => SetAndRebuild(out field, value); }

    public Sprite? StrokeBrush { get; set => SetAndRebuild(out field, value); }

    /// <summary>The largest distance between the curve and its straight segments.</summary>
    public float SplitThreshold
    {
        get;
        // With 0 the curve would be split endlessly.
        set => SetAndRebuild(out field, Math.Max(value, 0.001f));
    } = 0.5f;

    /// <summary>The part of the image's height that is used, from the left to the right edge of the stroke.</summary>
    public Vector2 BrushRegion { get; set => SetAndRebuild(out field, value); } = new(0, 1);

    /// <summary>How often the image repeats. With 1 a square one isn't stretched.</summary>
    public float BrushDistanceMultiplier { get; set => SetAndRebuild(out field, value); } = 1;

    public Colour BeginTint { get; set => SetAndRebuild(out field, value); } = Colour.White;

    public Colour EndTint { get; set => SetAndRebuild(out field, value); } = Colour.White;

    protected override Texture? MainTexture => StrokeBrush?.Texture;

    public IEnumerable<Vector4> SplitCurve()
    {
        var p0 = Points[0];
        var c0 = Points[1];
        for (var i = 2; i < Points.Count - 1; i += 2)
        {
            var c1 = Points[i];
            var p1 = Points[i + 1];
            foreach (var sample in BezierPath.CreateCubicSegments(p0, c0, c1, p1, SplitThreshold))
                yield return sample;
            // Mirrored, so that the curve has no corner.
            p0 = p1;
            c0 = 2 * p1 - c1;
        }
    }

    protected override void Fill(Mesh mesh)
    {
        if (Points.Count < 4 || StrokeThickness <= 0)
            return;
        Vector4[] samples = [.. SplitCurve()];
        var (part, size) = GetBrushArea();
        var height = BrushRegion.Y - BrushRegion.X;
        var repetition = part.Width * BrushDistanceMultiplier * height / StrokeThickness;
        var length = 0f;
        var previous = samples[0].AsVector2();
        for (var i = 0; i < samples.Length; i++)
        {
            var position = samples[i].AsVector2();
            var tangent = new Vector2(samples[i].Z, samples[i].W);
            length += Vector2.Distance(position, previous);
            previous = position;
            var leftNormal = tangent.Length() > 0.00001f ? new Vector2(-tangent.Y, tangent.X) / tangent.Length()
                : default;
            var colour = (Colour32)Colour.Lerp(BeginTint, EndTint, i / (samples.Length - 1f)).Multiply(Colour);
            var along = part.X + repetition * length;
            AddEdge(0.5f, BrushRegion.X);
            AddEdge(-0.5f, BrushRegion.Y);

            void AddEdge(float side, float across) => mesh.Add(new(
                position + leftNormal * (StrokeExtrusion + StrokeThickness * side), colour,
                new Vector2(along, part.Y + part.Height * across) / size));
        }

        for (var k = 0; k + 2 < mesh.Vertices.Count; k += 2)
        {
            mesh.AddTriangle(k, k + 1, k + 2);
            mesh.AddTriangle(k + 2, k + 1, k + 3);
        }
    }

    private (Region Part, Vector2 Size) GetBrushArea() => StrokeBrush is { } brush
        ? (brush.Part, new(brush.Texture.Width, brush.Texture.Height))
        : (Region.Whole, Vector2.One);

    private void SetAndRebuild<T>(out T field, T value)
    {
        field = value;
        InvalidateMesh();
    }
}
