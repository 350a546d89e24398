using SkiaSharp;

namespace Engine;

/// <summary>Draws a circle or an arc inside the rectangle.</summary>
public sealed class Ring : Graphic
{
    private static readonly SKPaint Paint = Paints.Antialiased(SKPaintStyle.Stroke);

    public float Thickness { get; set => SetAndInvalidate(ref field, value); } = 1;

    /// <summary>The part of the circle that is drawn, from 0 to 1, clockwise from <see cref="StartAngle"/>.</summary>
    public float Amount { get; set => SetAndInvalidate(ref field, value); } = 1;

    /// <summary>The angle at which the ring starts, in degrees; -90 is the top.</summary>
    public float StartAngle { get; set => SetAndInvalidate(ref field, value); } = -90;

    protected internal override void Draw(in DrawArea area)
    {
        if (Amount <= 0)
            return;
        Paint.ColorF = area.ApplyAlpha(Colour);
        Paint.StrokeWidth = Thickness;
        Paint.StrokeCap = Amount < 1 ? SKStrokeCap.Round : SKStrokeCap.Butt;
        var rect = area.Rect;
        rect.Inflate(-Thickness / 2, -Thickness / 2);
        if (Amount >= 1)
            area.Canvas.DrawOval(rect, Paint);
        else
            area.Canvas.DrawArc(rect, StartAngle, Amount * 360, false, Paint);
    }
}
