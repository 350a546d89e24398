/*
 * Draws a sprite or a plain rectangle and can show only a part of it. Property setters invalidate
 * the graphic, and Draw later reads the values. It works out the target rectangle first, narrows
 * the canvas to the filled part of that rectangle, then paints the rectangle at full size. Filling
 * therefore uncovers the picture and never squeezes it.
 */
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
            // Measure depends on the sprite, so the layout has to be told as well. Without a
            // current stage this step is skipped.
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
    public float StartAngle { get; set => SetAndInvalidate(ref field, value); } = -90;

    /// <summary>
    /// Pixels become units here: a part 200 pixels wide at 2 pixels per unit gives 100.
    /// </summary>
    public LayoutSize Measure(int axis) =>
        new(0, Sprite is null ? 0 : Sprite.Part.Size[axis] / Sprite.PixelsPerUnit);

    /// <summary>
    /// Adding the texture's version makes the sum change when its pixels are replaced or it is
    /// destroyed, though no property here was set.
    /// </summary>
    protected internal override int StyleVersion => base.StyleVersion + (Sprite?.Texture.Version ?? 0);

    protected internal override void Draw(in DrawArea area)
    {
        if (FillAmount <= 0)
            return;
        // The fill is measured on the fitted picture, so empty margins don't count towards it.
        var target = Sprite is not null && KeepsShape ? FitInto(Sprite.Part.Size, area.Rect) : area.Rect;
        if (FillAmount < 1)
            ClipToFill(area.Canvas, target);
        if (Sprite is null)
        {
            Plain.ColorF = area.ApplyAlpha(Colour);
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

    private static SKRect FitInto(Vector2 size, SKRect area)
    {
        // The smaller ratio makes both sides fit: 200 × 100 in a square of 100 gives 0.5, so 100 ×
        // 50, centred.
        var scale = Math.Min(area.Width / size.X, area.Height / size.Y);
        return SKRect.Create(
            area.MidX - size.X * scale / 2, area.MidY - size.Y * scale / 2, size.X * scale, size.Y * scale);
    }

    private void ClipToFill(SKCanvas canvas, SKRect area)
    {
        var width = area.Width * FillAmount;
        var height = area.Height * FillAmount;
        switch (Fill)
        {
            case ImageFill.Left:
                canvas.ClipRect(area with { Right = area.Left + width }, antialias: true);
                break;
            case ImageFill.Right:
                canvas.ClipRect(area with { Left = area.Right - width }, antialias: true);
                break;
            case ImageFill.Top:
                canvas.ClipRect(area with { Bottom = area.Top + height }, antialias: true);
                break;
            case ImageFill.Bottom:
                canvas.ClipRect(area with { Top = area.Bottom - height }, antialias: true);
                break;
            default:
                // Positive angles run clockwise, as y points down. A quarter from -90 sweeps 90
                // degrees, from the top to the right.
                var sweep = FillAmount * (Fill == ImageFill.Clockwise ? 360 : -360);
                // The full diagonal is twice the distance from the centre to a corner, so the arc
                // never cuts into the rectangle.
                var radius = MathF.Sqrt(area.Width * area.Width + area.Height * area.Height);
                SKRect circle = new(area.MidX - radius, area.MidY - radius, area.MidX + radius, area.MidY + radius);
                using (SKPathBuilder sector = new())
                {
                    sector.MoveTo(area.MidX, area.MidY);
                    // Without a forced move, a line joins the centre to the arc's start; closing
                    // adds the other edge.
                    sector.ArcTo(circle, StartAngle, sweep, false);
                    sector.Close();
                    using var path = sector.Detach();
                    canvas.ClipPath(path, antialias: true);
                }

                break;
        }
    }
}
