using SkiaSharp;

namespace Engine;

/// The gradient of a graphic, made ready for the size in which it was last drawn.
internal sealed class GradientFill
{
    private Gradient? _gradient;
    private SKShader? _shader;
    private Vector2 _size;

    public Gradient? Gradient
    {
        get => _gradient;
        set
        {
            Forget();
            _gradient = value;
        }
    }

    /// Prepares the paint: with the gradient if there is one, whose alpha is the colour's, else with the plain colour.
    public void Prepare(SKPaint paint, Colour colour, in DrawArea area)
    {
        paint.Shader = null;
        paint.ColorF = area.Apply(colour);
        if (_gradient is null)
            return;
        Vector2 size = new(area.Width, area.Height);
        if (_shader is null || _size != size)
        {
            Forget();
            (_shader, _size) = (_gradient.Shader(size.X, size.Y), size);
        }

        paint.Shader = _shader;
    }

    public void Forget()
    {
        _shader?.Dispose();
        _shader = null;
    }
}
