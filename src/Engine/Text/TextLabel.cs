namespace Engine;

public enum TextOverflow
{
    Visible,

    /// What does not fit is cut off, and dots stand for it.
    Ellipsis,
}

/// Shows a text in its rectangle.
public sealed class TextLabel : Graphic, ILayoutElement
{
    private string _text = "";
    private TextStyle _style = new(16);
    private VerticalAlignment _vertical = VerticalAlignment.Top;
    private TextOverflow _overflow;
    private bool _wrap = true;
    private bool _withTags = true;
    private float _smallestSize;

    private TextLayout? _free;
    private TextLayout? _set;
    private Vector2 _setFor;

    public string Text { get => _text; set => Set(ref _text, value); }

    public TextStyle Style { get => _style; set => Set(ref _style, value); }

    public float Size { get => _style.Size; set => Style = _style with { Size = value }; }

    public FontWeight Weight { get => _style.Weight; set => Style = _style with { Weight = value }; }

    public HorizontalAlignment Align { get => _style.Align; set => Style = _style with { Align = value }; }

    public VerticalAlignment VerticalAlign { get => _vertical; set => Set(ref _vertical, value); }

    public TextOverflow Shows { get => _overflow; set => Set(ref _overflow, value); }

    /// Breaks lines where the rectangle ends.
    public bool Wrap { get => _wrap; set => Set(ref _wrap, value); }

    /// Off for typed texts and texts from outside, in which a bracket is a bracket.
    public bool WithTags { get => _withTags; set => Set(ref _withTags, value); }

    /// Above 0 the type shrinks, down to this size, until the text fits.
    public float SmallestSize { get => _smallestSize; set => Set(ref _smallestSize, value); }

    /// What the text would take without a limit to its width.
    public Vector2 PreferredSize => new(MathF.Ceiling(Free.Width * 8) / 8, Free.Height);

    /// The text as it is set in the present rectangle.
    public TextLayout Layout => LayoutFor(Rect.Size);

    private TextLayout Free => _free ??= new TextLayout(_text, _style, withTags: _withTags);

    public LayoutSize Measure(int axis)
    {
        if (axis == 0)
            return new(0, PreferredSize.X);
        if (!_wrap || Rect.Width >= Free.Width)
            return new(0, PreferredSize.Y);
        return new(0, new TextLayout(_text, _style, Rect.Width, _withTags).Height);
    }

    protected internal override void Draw(in DrawArea area)
    {
        if (_text.Length == 0)
            return;
        var layout = LayoutFor(new(area.Width, area.Height));
        layout.Draw(area.Canvas, new(0, Top(layout, area.Height)), area.Width, Colour, area.Alpha);
    }

    /// Letters reach a little beyond their lines, and texts that overflow further.
    protected internal override Padding Overflow
    {
        get
        {
            var size = Rect.Size;
            var beyond = _overflow == TextOverflow.Visible && ObjectOrNone is not null
                ? Vector2.Max(Vector2.Zero, new Vector2(_wrap ? 0 : Free.Width, LayoutFor(size).Height) - size)
                : Vector2.Zero;
            return new(beyond.X + _style.Size / 4, beyond.Y + _style.Size / 4);
        }
    }

    protected internal override void DestroyStep() => Forget();

    private float Top(TextLayout layout, float height) => _vertical switch
    {
        VerticalAlignment.Middle => (height - layout.Height) / 2,
        VerticalAlignment.Bottom => height - layout.Height,
        VerticalAlignment.Baseline => height / 2 - layout.FirstBaseline,
        VerticalAlignment.Capline => (height + layout.CapHeight) / 2 - layout.FirstBaseline,
        VerticalAlignment.Geometry => height / 2 - layout.SeenMiddle(),
        _ => 0,
    };

    private TextLayout LayoutFor(Vector2 size)
    {
        if (_set is not null && _setFor == size)
            return _set;
        _set?.Release();
        _setFor = size;
        var style = _smallestSize > 0 ? Fitting(size) : _style;
        _set = new TextLayout(_text, style, _wrap ? size.X : float.PositiveInfinity, _withTags);
        if (_overflow == TextOverflow.Ellipsis)
            _set.Cut(_wrap ? (int)((size.Y + 0.5f) / _set.LineHeight) : 1, size.X);
        return _set;
    }

    /// The largest size, in steps of a quarter, at which everything fits.
    private TextStyle Fitting(Vector2 room)
    {
        var (low, high) = ((int)(_smallestSize * 4), (int)(_style.Size * 4));
        while (low < high)
        {
            var middle = (low + high + 1) / 2;
            TextLayout tried = new(_text, Scaled(middle / 4f), _wrap ? room.X : float.PositiveInfinity, _withTags);
            if (tried.Width <= room.X + 0.01f && tried.Height <= room.Y + 0.01f)
                low = middle;
            else
                high = middle - 1;
        }

        return Scaled(low / 4f);
    }

    private TextStyle Scaled(float size) => _style with { Size = size, LineHeight = _style.LineHeight * size / _style.Size };

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Forget();
        MarkOverflow();
        Stage.Current?.Layout.MarkContent(ObjectOrNone);
    }

    private void Forget()
    {
        _free = null;
        _set?.Release();
        _set = null;
    }
}
