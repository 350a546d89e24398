using SkiaSharp;

namespace Engine;

/// <summary>A graphic that is filled with its colour or with a gradient.</summary>
public abstract class FilledGraphic : Graphic
{
    private SKShader? _shader;
    private Vector2 _shaderSize;

    /// <summary>Fills the shape instead of <see cref="Graphic.Colour"/>, whose alpha still applies. Null for the plain
    /// colour.</summary>
    public Gradient? Gradient
    {
        get;
        set
        {
            DisposeShader();
            SetAndInvalidate(ref field, value);
        }
    }

    protected internal override void DestroyStep() => DisposeShader();

    private protected void PrepareFill(SKPaint paint, Colour colour, in DrawArea area)
    {
        paint.ColorF = area.ApplyAlpha(colour);
        Vector2 size = new(area.Width, area.Height);
        if (_shaderSize != size)
            DisposeShader();
        _shaderSize = size;
        paint.Shader = _shader ??= Gradient?.CreateShader(size.X, size.Y);
    }

    private void DisposeShader()
    {
        _shader?.Dispose();
        _shader = null;
    }
}
