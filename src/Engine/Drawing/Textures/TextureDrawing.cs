using SkiaSharp;

namespace Engine;

/// <summary>Draws parts of textures, tinted and scaled.</summary>
public static class TextureDrawing
{
    private const int MaxTints = 200;
    private static readonly SKPaint Paint = new() { IsAntialias = true };
    private static readonly Dictionary<Colour32, SKColorFilter> Tints = [];

    /// <summary>Draws a part of the texture, given in pixels, in a tint. A mip level of 1.5 is a blend of levels 1 and
    /// 2.</summary>
    public static void Draw(
        this in DrawArea area, Texture? texture, Region part, SKRect target, Colour tint, float level = 0)
    {
        if (texture is not { Exists: true } || tint.A <= 0 || part.Width == 0 || part.Height == 0)
            return;
        level = Math.Clamp(level, 0, texture.Levels - 1);
        var lower = (int)level;
        Draw(area, texture, part, target, tint, lower);
        if (level > lower)
            Draw(area, texture, part, target, tint.WithAlpha(tint.A * (level - lower)), lower + 1);
    }

    /// <summary>Draws a sprite without stretching its borders. They shrink if there isn't enough space.</summary>
    internal static void DrawSlices(this in DrawArea area, Sprite sprite, SKRect target, Colour tint)
    {
        if (sprite.Texture.GetImage(0) is not { } image)
            return;
        Paint.ColorF = new SKColorF(0, 0, 0, tint.A * area.Alpha);
        Paint.ColorFilter = GetTintFilter(tint);
        var part = sprite.Part;
        var border = sprite.Border;
        var left = (int)part.X;
        var top = (int)(image.Height - part.Y - part.Height);
        var right = left + (int)part.Width;
        var bottom = top + (int)part.Height;
        SKLattice lattice = new()
        {
            Bounds = new(left, top, right, bottom),
            XDivs = [left + (int)border.Left, right - (int)border.Right],
            YDivs = [top + (int)border.Top, bottom - (int)border.Bottom],
        };
        area.Canvas.Save();
        area.Canvas.Translate(target.Left, target.Top);
        area.Canvas.Scale(1 / sprite.PixelsPerUnit);
        SKRect scaled = new(0, 0, target.Width * sprite.PixelsPerUnit, target.Height * sprite.PixelsPerUnit);
        area.Canvas.DrawImageLattice(image, lattice, scaled, SKFilterMode.Linear, Paint);
        area.Canvas.Restore();
    }

    private static void Draw(
        in DrawArea area, Texture texture, Region part, SKRect target, Colour tint, int level)
    {
        if (texture.GetImage(level) is not { } image)
            return;
        Paint.ColorF = new SKColorF(0, 0, 0, tint.A * area.Alpha);
        Paint.ColorFilter = GetTintFilter(tint);
        var source = ToSourceRect(texture, image, part);
        if (source is { Left: >= 0, Top: >= 0 } && source.Right <= image.Width && source.Bottom <= image.Height)
        {
            area.Canvas.DrawImage(image, source, target, texture.Sampling, Paint);
            return;
        }

        // The part reaches beyond the edges, where the texture is continued.
        using var shader = CreateShader(texture, image, source, target);
        Paint.Shader = shader;
        area.Canvas.DrawRect(target, Paint);
        Paint.Shader = null;
    }

    /// <summary>Makes a shader that fills a shape with a part of a texture, given in the texture's pixels.</summary>
    internal static SKShader CreateShader(Texture texture, SKImage level, Region part, SKRect target) =>
        CreateShader(texture, level, ToSourceRect(texture, level, part), target);

    private static SKShader CreateShader(Texture texture, SKImage level, SKRect source, SKRect target) =>
        texture.ToShader(level, SKMatrix.CreateScaleTranslation(
            target.Width / source.Width, target.Height / source.Height,
            target.Left - source.Left * target.Width / source.Width,
            target.Top - source.Top * target.Height / source.Height));

    /// <summary>Converts a part to the pixels of a level, whose rows are from top to bottom.</summary>
    private static SKRect ToSourceRect(Texture texture, SKImage level, Region part)
    {
        var scaleX = (float)level.Width / texture.Width;
        var scaleY = (float)level.Height / texture.Height;
        return SKRect.Create(
            part.X * scaleX, level.Height - (part.Y + part.Height) * scaleY, part.Width * scaleX, part.Height * scaleY);
    }

    internal static SKColorFilter? GetTintFilter(Colour tint)
    {
        var key = (Colour32)tint.WithAlpha(1);
        if (key == new Colour32(255, 255, 255))
            return null;
        if (Tints.TryGetValue(key, out var filter))
            return filter;
        // Animated colours would fill the cache.
        if (Tints.Count > MaxTints)
            Tints.Clear();
        filter = SKColorFilter.CreateBlendMode(new SKColor(key.R, key.G, key.B), SKBlendMode.Modulate);
        Tints[key] = filter;
        return filter;
    }
}
