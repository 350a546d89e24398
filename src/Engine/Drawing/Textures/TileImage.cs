using SkiaSharp;

namespace Engine;

/// <summary>Covers its rounded rectangle with a picture, of which it leaves out what is too wide or too high. It can be
/// greyed, and blurred if the texture has blurred levels. Without a picture it is a plain rounded rectangle.</summary>
public sealed class TileImage : RoundedImage
{
    private const int GreySteps = 32;

    private static readonly SKColorFilter?[] Greys = new SKColorFilter?[GreySteps + 1];
    private static readonly SKPaint Paint = new() { IsAntialias = true };

    public Sprite? Sprite { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>What is kept of a picture that is too wide: 0 is its left part, 1 its right part.</summary>
    public float HorizontalCentering { get; set => SetAndInvalidate(ref field, value); } = 0.5f;

    /// <summary>What is kept of one that is too high: 0 is its lower part, 1 its upper part.</summary>
    public float VerticalCentering { get; set => SetAndInvalidate(ref field, value); } = 0.5f;

    /// <summary>From 0 to 1, which is grey.</summary>
    public float Desaturate
    {
        get;
        set
        {
            if (Math.Abs(value - field) > 0.01f)
                SetAndInvalidate(ref field, value);
        }
    }

    /// <summary>How far colours run, as a part of the picture's height.</summary>
    public float Blur { get; set => SetAndInvalidate(ref field, value); }

    protected internal override int StyleVersion => base.StyleVersion + (Sprite?.Texture.Version ?? 0);

    /// <summary>The largest region of this shape inside the other one.</summary>
    public static Region Crop(Region all, Vector2 shape, float horizontalCentering, float verticalCentering)
    {
        var (own, wanted) = (all.Width / all.Height, shape.X / shape.Y);
        if (own > wanted)
        {
            var width = all.Width * wanted / own;
            return all with { X = all.X + (all.Width - width) * horizontalCentering, Width = width };
        }

        var height = all.Height * own / wanted;
        return all with { Y = all.Y + (all.Height - height) * verticalCentering, Height = height };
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
        var (tint, grey) = (TextureDrawing.Tint(Colour), Grey());
        using var both = tint is not null && grey is not null ? SKColorFilter.CreateCompose(tint, grey) : null;
        Paint.ColorFilter = both ?? tint ?? grey;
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
        var (grey, own) = ((float)step / GreySteps, 1 - (float)step / GreySteps);
        var (red, green, blue) = (0.2126f * grey, 0.7152f * grey, 0.0722f * grey);
        return Greys[step] ??= SKColorFilter.CreateColorMatrix(
        [
            red + own, green, blue, 0, 0,
            red, green + own, blue, 0, 0,
            red, green, blue + own, 0, 0,
            0, 0, 0, 1, 0,
        ]);
    }
}
