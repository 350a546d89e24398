using SkiaSharp;

namespace Engine;

/// <summary>Colours along a line through the centre. Angle 0 runs from left to right, 90 from top to bottom.</summary>
public sealed class Gradient(float angle, params Gradient.Stop[] stops)
{
    /// <summary>The number of precomputed colours, more than can be told apart.</summary>
    private const int StripWidth = 1024;

    private SKImage? _strip;

    public Gradient(Colour from, Colour to, float angle = 90) : this(angle, new Stop(0, from), new Stop(1, to)) { }

    /// <summary>A colour at a position of the line, from 0 to 1.</summary>
    public readonly record struct Stop(float Position, Colour Colour);

    public float Angle => angle;

    public IReadOnlyList<Stop> Stops => stops;

    /// <summary>Returns the colour at this position of the line, from 0 to 1.</summary>
    public Colour ColourAt(float position)
    {
        var next = Array.FindIndex(stops, stop => stop.Position >= position);
        if (next <= 0)
            return next == 0 ? stops[0].Colour : stops[^1].Colour;
        var from = stops[next - 1];
        var to = stops[next];
        return Colour.Lerp(from.Colour, to.Colour, (position - from.Position) / (to.Position - from.Position));
    }

    internal bool IsOpaque => Array.TrueForAll(stops, static s => s.Colour.A >= 1);

    internal SKShader CreateShader(float width, float height)
    {
        // Copying colours from a strip takes an eighth of the time, but works only along the axes.
        if (angle % 180 == 0)
            return StripShader(StripWidth, 1, SKMatrix.CreateScale(width / StripWidth, 1));
        if (angle % 90 == 0)
            return StripShader(1, StripWidth, SKMatrix.CreateScale(1, height / StripWidth));
        return LineShader(width, height);
    }

    private SKShader StripShader(int width, int height, SKMatrix matrix)
    {
        _strip ??= MakeStrip(width, height);
        return _strip.ToShader(
            SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Nearest), matrix);
    }

    private SKImage MakeStrip(int width, int height)
    {
        var alpha = IsOpaque ? SKAlphaType.Opaque : SKAlphaType.Premul;
        using SKBitmap strip = new(width, height, SKColorType.Bgra8888, alpha);
        using SKCanvas canvas = new(strip);
        using var line = LineShader(width, height);
        using var paint = Paints.Antialiased();
        paint.Shader = line;
        paint.BlendMode = SKBlendMode.Src;
        canvas.DrawPaint(paint);
        strip.SetImmutable();
        return SKImage.FromBitmap(strip);
    }

    private SKShader LineShader(float width, float height)
    {
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        // The line is just long enough for the first and the last colour to meet the corners.
        var half = new Vector2(cos, sin) * (MathF.Abs(width * cos) + MathF.Abs(height * sin)) / 2;
        var middle = new Vector2(width, height) / 2;
        var from = middle - half;
        var to = middle + half;
        return SKShader.CreateLinearGradient(
            new(from.X, from.Y), new(to.X, to.Y), Array.ConvertAll(stops, static s => s.Colour.ToSkia()), null,
            Array.ConvertAll(stops, static s => s.Position), SKShaderTileMode.Clamp);
    }
}
