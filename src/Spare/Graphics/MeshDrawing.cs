using SkiaSharp;

namespace Engine;

internal static class MeshDrawing
{
    /// <summary>Draws the triangles in their colours. With a shader each corner says which of its pixels stands
    /// there.</summary>
    public static void Draw(this Mesh mesh, SKCanvas canvas, SKPaint paint, Func<Vertex, SKPoint>? pixelOf)
    {
        // A vertex can be named only by 16 bits, so every triangle brings its own.
        var count = mesh.Triangles.Count;
        var (places, colours) = (new SKPoint[count], new SKColor[count]);
        var pixels = pixelOf is null ? null : new SKPoint[count];
        for (var i = 0; i < count; i++)
        {
            var vertex = mesh.Vertices[mesh.Triangles[i]];
            places[i] = new(vertex.Position.X, vertex.Position.Y);
            colours[i] = new(vertex.Colour.R, vertex.Colour.G, vertex.Colour.B, vertex.Colour.A);
            if (pixels is not null && pixelOf is not null)
                pixels[i] = pixelOf(vertex);
        }

        using var vertices = SKVertices.CreateCopy(SKVertexMode.Triangles, places, pixels, colours);
        canvas.DrawVertices(vertices, SKBlendMode.Modulate, paint);
    }

    /// <summary>Textures are measured from their lower left, their pixels from the upper left.</summary>
    public static SKPoint PixelAt(this SKImage image, float u, float v) => new(u * image.Width, (1 - v) * image.Height);
}
