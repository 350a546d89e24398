using SkiaSharp;

namespace Engine;

/// A line with round ends through points, or dots along it. The points count from the rectangle's lower left corner.
public sealed class Line : Graphic
{
    private static readonly SKPaint Paint = new()
    {
        IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
    };

    private IReadOnlyList<Vector2> _points = [];
    private float _thickness = 1;
    private float _gap;
    private bool _isSmooth;
    private Colour _ground = Colour.Clear;
    private SKPath? _path;
    private SKPathEffect? _dots;

    public IReadOnlyList<Vector2> Points
    {
        get => _points;
        set
        {
            _points = value;
            Forget();
        }
    }

    public float Thickness
    {
        get => _thickness;
        set
        {
            _thickness = value;
            Forget();
        }
    }

    /// Above 0 the line is made of dots, this far from middle to middle.
    public float Gap
    {
        get => _gap;
        set
        {
            _gap = value;
            Forget();
        }
    }

    /// Runs through the points in a curve.
    public bool IsSmooth
    {
        get => _isSmooth;
        set
        {
            _isSmooth = value;
            Forget();
        }
    }

    /// Fills what lies between the line and the lower edge.
    public Colour Ground
    {
        get => _ground;
        set
        {
            _ground = value;
            MarkPicture();
        }
    }

    protected internal override Padding Overflow
    {
        get
        {
            if (_points.Count == 0)
                return default;
            var (bounds, size) = (Path.Bounds, Rect.Size);
            var half = _thickness / 2;
            return new(
                Math.Max(0, half - bounds.Left), Math.Max(0, half + bounds.Bottom - size.Y),
                Math.Max(0, half + bounds.Right - size.X), Math.Max(0, half - bounds.Top));
        }
    }

    private SKPath Path => _path ??= MakePath();

    protected internal override void DestroyStep() => Forget();

    protected internal override void Draw(in DrawArea area)
    {
        if (_points.Count == 0)
            return;
        area.Canvas.Translate(0, area.Height);
        area.Canvas.Scale(1, -1);
        if (_ground.A > 0)
            DrawGround(area);
        Paint.Style = SKPaintStyle.Stroke;
        Paint.ColorF = area.Apply(Colour);
        Paint.StrokeWidth = _thickness;
        // A dot is a dash without length between its round ends.
        if (_gap > 0)
            Paint.PathEffect = _dots ??= SKPathEffect.CreateDash([0, _gap], 0);
        area.Canvas.DrawPath(Path, Paint);
        Paint.PathEffect = null;
    }

    private void DrawGround(in DrawArea area)
    {
        using SKPathBuilder below = new(Path);
        below.LineTo(_points[^1].X, 0);
        below.LineTo(_points[0].X, 0);
        below.Close();
        using var ground = below.Detach();
        Paint.Style = SKPaintStyle.Fill;
        Paint.ColorF = area.Apply(_ground);
        area.Canvas.DrawPath(ground, Paint);
    }

    private SKPath MakePath()
    {
        using SKPathBuilder path = new();
        path.MoveTo(_points[0].X, _points[0].Y);
        for (var i = 1; i < _points.Count; i++)
        {
            var (from, to) = (_points[i - 1], _points[i]);
            if (!_isSmooth)
            {
                path.LineTo(to.X, to.Y);
                continue;
            }

            // At each point the curve runs as the straight line between its neighbours does.
            var leaving = from + (to - _points[Math.Max(0, i - 2)]) / 6;
            var arriving = to - (_points[Math.Min(_points.Count - 1, i + 1)] - from) / 6;
            path.CubicTo(leaving.X, leaving.Y, arriving.X, arriving.Y, to.X, to.Y);
        }

        return path.Detach();
    }

    private void Forget()
    {
        _path?.Dispose();
        _dots?.Dispose();
        (_path, _dots) = (null, null);
        MarkOverflow();
    }
}
