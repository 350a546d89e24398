using SkiaSharp;

namespace Engine;

/// A circle line inside the rectangle, whole or in part.
public sealed class Ring : Graphic
{
    private static readonly SKPaint Paint = new() { IsAntialias = true, Style = SKPaintStyle.Stroke };
    private float _thickness = 1;
    private float _amount = 1;
    private float _start = -90;

    public float Thickness { get => _thickness; set => Set(ref _thickness, value); }

    /// The part of the circle that is drawn, clockwise from the start.
    public float Amount { get => _amount; set => Set(ref _amount, value); }

    /// In degrees; -90 is the top.
    public float Start { get => _start; set => Set(ref _start, value); }

    protected internal override void Draw(in DrawArea area)
    {
        if (_amount <= 0)
            return;
        Paint.ColorF = area.Apply(Colour);
        Paint.StrokeWidth = _thickness;
        Paint.StrokeCap = _amount < 1 ? SKStrokeCap.Round : SKStrokeCap.Butt;
        var rect = area.Rect;
        rect.Inflate(-_thickness / 2, -_thickness / 2);
        if (_amount >= 1)
            area.Canvas.DrawOval(rect, Paint);
        else
            area.Canvas.DrawArc(rect, _start, _amount * 360, false, Paint);
    }

    private void Set(ref float field, float value)
    {
        if (field == value)
            return;
        field = value;
        MarkPicture();
    }
}
