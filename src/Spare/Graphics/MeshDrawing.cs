using SkiaSharp;

namespace Engine;

/// <summary>Draws meshes with the drawing library.</summary>
internal static class MeshDrawing
{
    /// <summary>Draws the triangles in their colours. With a shader, <paramref name="pixelOf"/> returns the shader's
    /// pixel at each corner.</summary>
    public static void Draw(this Mesh mesh, SKCanvas canvas, SKPaint paint, Func<Vertex, SKPoint>? pixelOf)
    {
        // Indices have only 16 bits, so each triangle has its own vertices.
        var count = mesh.Triangles.Count;
        var positions = new SKPoint[count];
        var colours = new SKColor[count];
        var pixels = pixelOf is null ? null : new SKPoint[count];
        for (var i = 0; i < count; i++)
        {
            var vertex = mesh.Vertices[mesh.Triangles[i]];
            positions[i] = new(vertex.Position.X, vertex.Position.Y);
            colours[i] = new(vertex.Colour.R, vertex.Colour.G, vertex.Colour.B, vertex.Colour.A);
            if (pixels is not null && pixelOf is not null)
                pixels[i] = pixelOf(vertex);
        }

        using var vertices = SKVertices.CreateCopy(SKVertexMode.Triangles, positions, pixels, colours);
        canvas.DrawVertices(vertices, SKBlendMode.Modulate, paint);
    }

    /// <summary>Converts texture coordinates, with the origin at the lower left, to pixels from the upper
    /// left.</summary>
    public static SKPoint PixelAt(this SKImage image, float u, float v) => new(u * image.Width, (1 - v) * image.Height);
}
