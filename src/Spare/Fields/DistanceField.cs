using SkiaSharp;

namespace Engine;

/// <summary>Creates distance fields, in which each pixel has its distance from a shape's edge. The edge is at half
/// brightness, and the inside is brighter. Small pictures are enough, because interpolation keeps the edge
/// smooth.</summary>
public static class DistanceField
{
    /// <summary>The margin around the shape, relative to the whole width.</summary>
    private const float Margin = 1f / 6;

    /// <summary>Creates the field of a shape, which is stretched to a square.</summary>
    /// <param name="size">The width and height in pixels.</param>
    /// <param name="hasCorners">Whether the sprite is for <see cref="GraphicLayoutMode.NineSlice"/>, which keeps the
    /// size of the corners.</param>
    public static Sprite Create(OutlineShape shape, int size = 48, bool hasCorners = false)
    {
        var margin = size * Margin;
        var maxDepth = hasCorners ? size / 2f - margin : size / 2f;
        var scale = new Vector2(size - 2 * margin) / shape.Size;
        using SKPath path = new(shape.Path);
        path.Transform(SKMatrix.CreateScaleTranslation(scale.X, scale.Y, margin, margin));
        var edge = SplitIntoSegments(path);
        var pixels = new Colour32[size * size];
        for (var row = 0; row < size; row++)
        {
            for (var column = 0; column < size; column++)
            {
                // The first row of pixels is the lowest, but the path has y down.
                Vector2 point = new(column + 0.5f, size - row - 0.5f);
                var distance = edge.Min(segment => Distance(point, segment.From, segment.To));
                var depth = path.Contains(point.X, point.Y) ? distance : -distance;
                var shade = (byte)MathF.Round(Math.Clamp(0.5f + depth / maxDepth, 0, 1) * 255);
                pixels[row * size + column] = new(shade, shade, shade);
            }
        }

        Texture texture = new(size, size) { Name = "Distance field" };
        texture.SetPixels(pixels);
        return new(texture) { Border = hasCorners ? new(size / 2f) : default };
    }

    /// <summary>Returns the outline as straight segments of about a pixel.</summary>
    private static List<(Vector2 From, Vector2 To)> SplitIntoSegments(SKPath path)
    {
        List<(Vector2, Vector2)> segments = [];
        using SKPathMeasure outline = new(path, forceClosed: true);
        do
        {
            var count = (int)MathF.Ceiling(outline.Length);
            for (var i = 0; i < count; i++)
                segments.Add((At(i), At(i + 1)));

            Vector2 At(int segment) =>
                outline.GetPosition(outline.Length * segment / count, out var point) ? new(point.X, point.Y) : default;
        }
        while (outline.NextContour());
        return segments;
    }

    private static float Distance(Vector2 point, Vector2 from, Vector2 to)
    {
        var segment = to - from;
        var fraction = Math.Clamp(Vector2.Dot(point - from, segment) / segment.LengthSquared(), 0, 1);
        return Vector2.Distance(point, from + segment * fraction);
    }
}
