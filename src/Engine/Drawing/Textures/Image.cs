using SkiaSharp;

namespace Engine;

/// <summary>Draws a sprite, or a plain rectangle without one. The sprite's border isn't stretched.</summary>
public sealed class Image : Graphic, ILayoutElement
{
    private static readonly SKPaint Plain = new() { IsAntialias = true };

    public Sprite? Sprite
    {
        get;
        set
        {
            SetAndInvalidate(ref field, value);
            Stage.Current?.Layout.InvalidateSize(ObjectOrNull);
        }
    }

    /// <summary>Whether the sprite is fitted into the rectangle instead of stretched.</summary>
    public bool KeepsShape { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>The direction in which a partly filled image grows.</summary>
    public ImageFill Fill { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>The visible part of the picture, from 0 to 1.</summary>
    public float FillAmount { get; set => SetAndInvalidate(ref field, Math.Clamp(value, 0, 1)); } = 1;

    /// <summary>The angle at which a radial fill begins, in degrees; -90 is the top.</summary>
    public float Start { get; set => SetAndInvalidate(ref field, value); } = -90;

    public LayoutSize Measure(int axis) =>
        new(0, Sprite is null ? 0 : Sprite.Part.Size[axis] / Sprite.Density);

    protected internal override int StyleVersion => base.StyleVersion + (Sprite?.Texture.Version ?? 0);

    protected internal override void Draw(in DrawArea area)
    {
        if (FillAmount <= 0)
            return;
        var target = Sprite is not null && KeepsShape ? Fitting(Sprite.Part.Size, area.Rect) : area.Rect;
        if (FillAmount < 1)
            ClipToFill(area.Canvas, target);
        if (Sprite is null)
        {
            Plain.ColorF = area.Apply(Colour);
            area.Canvas.DrawRect(target, Plain);
        }
        else if (Sprite.Border == default)
        {
            area.Draw(Sprite.Texture, Sprite.Part, target, Colour);
        }
        else
        {
            area.DrawSlices(Sprite, target, Colour);
        }
    }

    private static SKRect Fitting(Vector2 size, SKRect room)
    {
        var scale = Math.Min(room.Width / size.X, room.Height / size.Y);
        return SKRect.Create(
            room.MidX - size.X * scale / 2, room.MidY - size.Y * scale / 2, size.X * scale, size.Y * scale);
    }

    private void ClipToFill(SKCanvas canvas, SKRect all)
    {
        var width = all.Width * FillAmount;
        var height = all.Height * FillAmount;
        switch (Fill)
        {
            case ImageFill.Left:
                canvas.ClipRect(all with { Right = all.Left + width }, antialias: true);
                break;
            case ImageFill.Right:
                canvas.ClipRect(all with { Left = all.Right - width }, antialias: true);
                break;
            case ImageFill.Top:
                canvas.ClipRect(all with { Bottom = all.Top + height }, antialias: true);
                break;
            case ImageFill.Bottom:
                canvas.ClipRect(all with { Top = all.Bottom - height }, antialias: true);
                break;
            default:
                var sweep = FillAmount * (Fill == ImageFill.Clockwise ? 360 : -360);
                var radius = MathF.Sqrt(all.Width * all.Width + all.Height * all.Height);
                SKRect circle = new(all.MidX - radius, all.MidY - radius, all.MidX + radius, all.MidY + radius);
                using (SKPathBuilder piece = new())
                {
                    piece.MoveTo(all.MidX, all.MidY);
                    piece.ArcTo(circle, Start, sweep, false);
                    piece.Close();
                    using var path = piece.Detach();
                    canvas.ClipPath(path, antialias: true);
                }

                break;
        }
    }
}
