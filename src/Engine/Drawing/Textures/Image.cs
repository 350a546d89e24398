using SkiaSharp;

namespace Engine;

/// Shows a sprite, or without one a plain rectangle. The border of the sprite keeps its size.
public sealed class Image : Graphic, ILayoutElement
{
    private static readonly SKPaint Plain = new() { IsAntialias = true };

    private Sprite? _sprite;
    private ImageFill _fill;
    private float _fillAmount = 1;
    private float _start = -90;
    private bool _keepsShape;

    public Sprite? Sprite
    {
        get => _sprite;
        set
        {
            if (_sprite == value)
                return;
            _sprite = value;
            MarkPicture();
            Stage.Current?.Layout.MarkContent(ObjectOrNone);
        }
    }

    /// Fits the sprite into the rectangle instead of stretching it.
    public bool KeepsShape { get => _keepsShape; set => Set(ref _keepsShape, value); }

    /// From where the picture is filled.
    public ImageFill Fill { get => _fill; set => Set(ref _fill, value); }

    /// How much of the picture is shown, from 0 to 1.
    public float FillAmount { get => _fillAmount; set => Set(ref _fillAmount, Math.Clamp(value, 0, 1)); }

    /// Where a fill that turns about the middle begins, in degrees; -90 is the top.
    public float Start { get => _start; set => Set(ref _start, value); }

    public LayoutSize Measure(int axis) =>
        new(0, _sprite is null ? 0 : _sprite.Part.Size[axis] / _sprite.Density);

    protected internal override int LookVersion => base.LookVersion + (_sprite?.Texture.Version ?? 0);

    protected internal override void Draw(in DrawArea area)
    {
        if (_fillAmount <= 0)
            return;
        var target = _sprite is not null && _keepsShape ? Fitting(_sprite.Part.Size, area.Rect) : area.Rect;
        if (_fillAmount < 1)
            ClipToFill(area.Canvas, target);
        if (_sprite is null)
        {
            Plain.ColorF = area.Apply(Colour);
            area.Canvas.DrawRect(target, Plain);
        }
        else if (_sprite.Border == default)
        {
            area.Draw(_sprite.Texture, _sprite.Part, target, Colour);
        }
        else
        {
            area.DrawSlices(_sprite, target, Colour);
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
        var (width, height) = (all.Width * _fillAmount, all.Height * _fillAmount);
        switch (_fill)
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
                var sweep = _fillAmount * (_fill == ImageFill.Clockwise ? 360 : -360);
                var radius = MathF.Sqrt(all.Width * all.Width + all.Height * all.Height);
                using (SKPathBuilder piece = new())
                {
                    piece.MoveTo(all.MidX, all.MidY);
                    piece.ArcTo(
                        new(all.MidX - radius, all.MidY - radius, all.MidX + radius, all.MidY + radius), _start, sweep, false);
                    piece.Close();
                    using var path = piece.Detach();
                    canvas.ClipPath(path, antialias: true);
                }

                break;
        }
    }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkPicture();
    }
}
