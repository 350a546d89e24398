using SkiaSharp;

namespace Engine;

/// Colours along a line through the middle. Angle 0 runs from left to right, 90 from top to bottom.
public sealed class Gradient(float angle, params Gradient.Stop[] stops)
{
    public Gradient(Colour from, Colour to, float angle = 90) : this(angle, new Stop(0, from), new Stop(1, to)) { }

    public readonly record struct Stop(float At, Colour Colour);

    public float Angle => angle;

    public IReadOnlyList<Stop> Stops => stops;

    internal SKShader Shader(float width, float height)
    {
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        // The line is just long enough for the first and the last colour to meet the corners.
        var half = new Vector2(cos, sin) * (MathF.Abs(width * cos) + MathF.Abs(height * sin)) / 2;
        var middle = new Vector2(width, height) / 2;
        var (from, to) = (middle - half, middle + half);
        return SKShader.CreateLinearGradient(
            new(from.X, from.Y), new(to.X, to.Y), [.. stops.Select(s => s.Colour.ToSkia())], null,
            [.. stops.Select(s => s.At)], SKShaderTileMode.Clamp);
    }
}
