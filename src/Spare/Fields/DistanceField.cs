using SkiaSharp;

namespace Engine;

/// <summary>Makes pictures of how near the edge of a shape is: it lies at half of white, and it is brighter inside.
/// Small ones are enough, for between the pixels the edge stays as smooth.</summary>
public static class DistanceField
{
    /// <summary>The room around the shape, of the whole width.</summary>
    private const float Margin = 1f / 6;

    /// <summary>One with corners is for `NineSlice`: all that a corner needs lies in its quarter.</summary>
    public static Sprite Of(OutlineShape shape, int size = 48, bool hasCorners = false)
    {
        var margin = size * Margin;
        var rise = hasCorners ? size / 2f - margin : size / 2f;
        var scale = new Vector2(size - 2 * margin) / shape.Size;
        using SKPath path = new(shape.Path);
        path.Transform(SKMatrix.CreateScaleTranslation(scale.X, scale.Y, margin, margin));
        var edge = Pieces(path);
        var pixels = new Colour32[size * size];
        for (var row = 0; row < size; row++)
        {
            for (var column = 0; column < size; column++)
            {
                Vector2 place = new(column + 0.5f, size - row - 0.5f);
                var distance = edge.Min(piece => Distance(place, piece.From, piece.To));
                var depth = path.Contains(place.X, place.Y) ? distance : -distance;
                var shade = (byte)MathF.Round(Math.Clamp(0.5f + depth / rise, 0, 1) * 255);
                pixels[row * size + column] = new(shade, shade, shade);
            }
        }

        Texture texture = new(size, size) { Name = "Distance field" };
        texture.SetPixels(pixels);
        return new(texture) { Border = hasCorners ? new(size / 2f) : default };
    }

    /// <summary>The outline in straight pieces about as long as a pixel.</summary>
    private static List<(Vector2 From, Vector2 To)> Pieces(SKPath path)
    {
        List<(Vector2, Vector2)> pieces = [];
        using SKPathMeasure outline = new(path, forceClosed: true);
        do
        {
            var count = (int)MathF.Ceiling(outline.Length);
            for (var i = 0; i < count; i++)
                pieces.Add((At(i), At(i + 1)));

            Vector2 At(int piece) =>
                outline.GetPosition(outline.Length * piece / count, out var place) ? new(place.X, place.Y) : default;
        }
        while (outline.NextContour());
        return pieces;
    }

    private static float Distance(Vector2 place, Vector2 from, Vector2 to)
    {
        var way = to - from;
        var part = Math.Clamp(Vector2.Dot(place - from, way) / way.LengthSquared(), 0, 1);
        return Vector2.Distance(place, from + way * part);
    }
}
