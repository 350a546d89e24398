using SkiaSharp;

namespace Engine;

/// <summary>Covers a rounded rectangle with a picture, which is cropped to its shape. The picture can be greyed, and
/// blurred if the texture has blurred levels. Without a picture it is a plain rounded rectangle.</summary>
public sealed class TileImage : RoundedImage
{
    private const int GreySteps = 32;

    private static readonly SKColorFilter?[] Greys = new SKColorFilter?[GreySteps + 1];
    private static readonly SKPaint Paint = new() { IsAntialias = true };

    public Sprite? Sprite { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>Which part of a too wide picture is shown: 0 is the left one, 1 the right one.</summary>
    public float HorizontalCentering { get; set => SetAndInvalidate(ref field, value); } = 0.5f;

    /// <summary>Which part of a too high picture is shown: 0 is the lower one, 1 the upper one.</summary>
    public float VerticalCentering { get; set => SetAndInvalidate(ref field, value); } = 0.5f;

    /// <summary>How far the picture is greyed, from 0 to 1.</summary>
    public float Desaturate
    {
        get;
        set
        {
            if (Math.Abs(value - field) > 0.01f)
                SetAndInvalidate(ref field, value);
        }
    }

    /// <summary>The blur radius, relative to the picture's height.</summary>
    public float Blur { get; set => SetAndInvalidate(ref field, value); }

    protected internal override int StyleVersion => base.StyleVersion + (Sprite?.Texture.Version ?? 0);

    /// <summary>Returns the largest region of this shape inside another one.</summary>
    public static Region Crop(Region region, Vector2 shape, float horizontalCentering, float verticalCentering)
    {
        var aspect = region.Width / region.Height;
        var targetAspect = shape.X / shape.Y;
        if (aspect > targetAspect)
        {
            var width = region.Width * targetAspect / aspect;
            return region with { X = region.X + (region.Width - width) * horizontalCentering, Width = width };
        }

        var height = region.Height * aspect / targetAspect;
        return region with { Y = region.Y + (region.Height - height) * verticalCentering, Height = height };
    }

    private protected override void DrawFill(in DrawArea area)
    {
        if (Sprite is not { Texture: { Exists: true } texture } sprite)
        {
            base.DrawFill(area);
            return;
        }

        if (area.Width <= 0 || area.Height <= 0)
            return;
        var part = Crop(sprite.Part, new(area.Width, area.Height), HorizontalCentering, VerticalCentering);
        // Each level is blurred twice as much as the one before.
        var level = Math.Clamp(Blur > 0 ? MathF.Log2(sprite.Part.Height * Blur) : 0, 0, texture.Levels - 1);
        var tint = TextureDrawing.Tint(Colour);
        var grey = Grey();
        using var combined = tint is not null && grey is not null ? SKColorFilter.CreateCompose(tint, grey) : null;
        Paint.ColorFilter = combined ?? tint ?? grey;
        DrawLevel(area, texture, part, (int)level, 1);
        if (level > (int)level)
            DrawLevel(area, texture, part, (int)level + 1, level - (int)level);
        Paint.ColorFilter = null;
    }

    private void DrawLevel(in DrawArea area, Texture texture, Region part, int level, float alpha)
    {
        if (texture.ImageOf(level) is not { } image)
            return;
        using var shader = TextureDrawing.ShaderOf(texture, image, part, area.Rect);
        Paint.Shader = shader;
        Paint.ColorF = new(0, 0, 0, Colour.A * area.Alpha * alpha);
        FillShape(area, Paint);
        Paint.Shader = null;
    }

    private SKColorFilter? Grey()
    {
        var step = (int)MathF.Round(Math.Clamp(Desaturate, 0, 1) * GreySteps);
        if (step == 0)
            return null;
        var grey = (float)step / GreySteps;
        var colour = 1 - (float)step / GreySteps;
        // Red, green and blue contribute differently to the perceived brightness.
        var red = 0.2126f * grey;
        var green = 0.7152f * grey;
        var blue = 0.0722f * grey;
        return Greys[step] ??= SKColorFilter.CreateColorMatrix(
        [
            red + colour, green, blue, 0, 0,
            red, green + colour, blue, 0, 0,
            red, green, blue + colour, 0, 0,
            0, 0, 0, 1, 0,
        ]);
    }
}
