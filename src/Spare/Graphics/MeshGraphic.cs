/*
 * Keeps two caches for a graphic: its triangles, and a smoothed picture of them in device pixels.
 * Reading Mesh calls the subclass's Fill if the triangles are stale or the colour has changed, and
 * drops the picture with them. Draw renders a new picture only if there is none or its transform,
 * visible part or style version differs, and otherwise just copies it to the canvas.
 */
using SkiaSharp;

namespace Engine;

/// <summary>The base of graphics made of triangles. The triangles are created again only after <see
/// cref="InvalidateMesh"/> or a change of size.</summary>
public abstract class MeshGraphic : Graphic, ISizeListener
{
    /// <summary>
    /// White leaves the vertex colours unchanged when Mesh.Draw multiplies them with the paint.
    /// </summary>
    private static readonly SKPaint TrianglePaint = new() { Color = SKColors.White };

    /// <summary>Fades the whole picture. Only its alpha is used.</summary>
    private static readonly SKPaint AlphaPaint = new();

    private readonly Mesh _mesh = new();
    private bool _isStale = true;
    private Colour _meshColour;
    private SKImage? _picture;
    private (SKMatrix Transform, SKRectI Part, int Version) _pictureKey;

    /// <summary>The current triangles.</summary>
    public Mesh Mesh
    {
        get
        {
            if (!_isStale && _meshColour == Colour)
                return _mesh;
            // Reset before Fill, so that a call of InvalidateMesh during Fill isn't lost.
            _isStale = false;
            _meshColour = Colour;
            DisposePicture();
            _mesh.Clear();
            Fill(_mesh);
            return _mesh;
        }
    }

    /// <summary>The texture of the triangles, tinted with their colours. Null for plain colours.</summary>
    protected virtual Texture? MainTexture => null;

    protected override int StyleVersion => base.StyleVersion + (MainTexture?.Version ?? 0);

    internal Padding VisibleOverflow => Overflow;

    /// <summary>The extent of triangles outside the rectangle.</summary>
    protected override Padding Overflow
    {
        get
        {
            var min = Rect.Min;
            var max = Rect.Max;
            // Starts at zero, so vertices inside the rectangle add nothing. As y points up, a
            // vertex 3 above max.Y gives a Top of 3.
            Padding beyond = default;
            foreach (var vertex in Mesh.Vertices)
            {
                beyond = new(
                    Math.Max(beyond.Left, min.X - vertex.Position.X), Math.Max(beyond.Top, vertex.Position.Y - max.Y),
                    Math.Max(beyond.Right, vertex.Position.X - max.X),
                    Math.Max(beyond.Bottom, min.Y - vertex.Position.Y));
            }

            return beyond;
        }
    }

    /// <summary>Creates the triangles again before the graphic is next drawn.</summary>
    public void InvalidateMesh()
    {
        _isStale = true;
        InvalidateBounds();
    }

    void ISizeListener.SizeChanged() => InvalidateMesh();

    protected override void DisableStep()
    {
        // The triangles are kept, so a later Draw can render the picture from them again.
        DisposePicture();
        base.DisableStep();
    }

    /// <summary>Adds the triangles to an empty mesh.</summary>
    protected abstract void Fill(Mesh mesh);

    protected override void Draw(in DrawArea area)
    {
        var texture = MainTexture;
        // Reading Mesh has to come before the check of the picture: it drops an outdated one,
        // which the key wouldn't reveal.
        if (Mesh.Triangles.Count == 0 || texture is { Exists: false })
            return;
        var canvas = area.Canvas;
        var overflow = Overflow;
        SKRect covered = new(-overflow.Left, -overflow.Top, area.Width + overflow.Right, area.Height + overflow.Bottom);
        // Rounded outwards, so that partly covered pixels at the edge are included.
        var visible = SKRectI.Ceiling(canvas.TotalMatrix.MapRect(covered), true);
        visible = SKRectI.Intersect(visible, canvas.DeviceClipBounds);
        if (visible.IsEmpty)
            return;
        // Alpha isn't in the key, because it is applied while copying. A fade reuses the picture.
        var key = (canvas.TotalMatrix, visible, StyleVersion);
        if (_picture is null || _pictureKey != key)
        {
            DisposePicture();
            _picture = DrawAntialiased(key.TotalMatrix, visible, texture);
            _pictureKey = key;
        }

        AlphaPaint.ColorF = new SKColorF(0, 0, 0, area.Alpha);
        // The picture already contains the transform, so it is placed in device pixels.
        canvas.ResetMatrix();
        canvas.DrawImage(_picture, visible.Left, visible.Top, new SKSamplingOptions(SKFilterMode.Nearest), AlphaPaint);
    }

    private SKImage DrawAntialiased(SKMatrix transform, SKRectI area, Texture? texture)
    {
        // Triangles aren't smoothed, so they are drawn at twice the size and scaled down.
        using var large = OffScreenSurface.Create(area.Width * 2, area.Height * 2);
        // These calls act on a point in reverse order: flip y, move the rectangle's upper left
        // corner to the origin, transform to the device, shift to the area, double. With a Max.Y
        // of 50, y = 50 becomes 0 and y = -50 becomes 100 before the transform.
        large.Canvas.Scale(2);
        large.Canvas.Translate(-area.Left, -area.Top);
        large.Canvas.Concat(transform);
        large.Canvas.Translate(-Rect.Min.X, Rect.Max.Y);
        large.Canvas.Scale(1, -1);
        DrawTriangles(large.Canvas, texture);
        using var picture = large.Snapshot();
        using var scaled = OffScreenSurface.Create(area.Width, area.Height);
        // At half the size, linear filtering averages each block of 2 by 2 pixels.
        scaled.Canvas.DrawImage(
            picture, new SKRect(0, 0, area.Width, area.Height), new SKSamplingOptions(SKFilterMode.Linear));
        return scaled.Snapshot();
    }

    private protected virtual void DisposePicture()
    {
        _picture?.Dispose();
        _picture = null;
    }

    private void DrawTriangles(SKCanvas canvas, Texture? texture)
    {
        var image = texture?.GetImage(0);
        using var shader = image is null || texture is null ? null : texture.ToShader(image, SKMatrix.Identity);
        TrianglePaint.Shader = shader;
        Mesh.Draw(canvas, TrianglePaint, image is null ? null : v => image.PixelAt(v.Uv0.X, v.Uv0.Y));
        // The shared paint outlives the shader, which is disposed on return.
        TrianglePaint.Shader = null;
    }
}
