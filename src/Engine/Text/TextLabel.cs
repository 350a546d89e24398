namespace Engine;

/// <summary>Shows a text in its rectangle.</summary>
public class TextLabel : Graphic, ILayoutElement
{
    /// <summary>A longer text is read, not looked at.</summary>
    private const int MaxBalanced = 6;

    private string _text = "";
    private TextStyle _style = new(16);
    private VerticalAlignment _vertical = VerticalAlignment.Top;
    private TextOverflow _overflow;
    private bool _wrap = true;
    private bool _withTags = true;
    private bool _balancesLines;
    private float _minSize;
    private float? _minReadableSize;

    // Layouts are made when somebody asks, and kept until something changes.
    private TextLayout? _unbroken;
    private (float Width, float Height)? _broken;
    private TextLayout? _shown;
    private Vector2 _shownIn;

    public string Text { get => _text; set => Set(ref _text, value ?? ""); }

    public TextStyle Style { get => _style; set => Set(ref _style, value); }

    public float Size { get => _style.Size; set => Style = _style with { Size = value }; }

    public FontWeight Weight { get => _style.Weight; set => Style = _style with { Weight = value }; }

    /// <summary>From one baseline to the next; 0 is what the typeface asks for.</summary>
    public float LineHeight { get => _style.LineHeight; set => Style = _style with { LineHeight = value }; }

    public HorizontalAlignment Align { get => _style.Align; set => Style = _style with { Align = value }; }

    public VerticalAlignment VerticalAlign { get => _vertical; set => Set(ref _vertical, value); }

    public TextOverflow OverflowMode { get => _overflow; set => Set(ref _overflow, value); }

    /// <summary>Breaks lines where the rectangle ends.</summary>
    public bool Wrap { get => _wrap; set => Set(ref _wrap, value); }

    /// <summary>Makes the lines about as long as each other, as centred ones always are.</summary>
    public bool BalancesLines { get => _balancesLines; set => Set(ref _balancesLines, value); }

    /// <summary>Off for typed texts and texts from outside, in which a bracket is a bracket.</summary>
    public bool WithTags { get => _withTags; set => Set(ref _withTags, value); }

    /// <summary>Above 0 the type shrinks, down to this size, until the text fits.</summary>
    public float MinSize { get => _minSize; set => Set(ref _minSize, value); }

    /// <summary>Without a break, whatever the rectangle is. Rounded up, so that a rectangle of this width holds the
    /// text.</summary>
    public float PreferredWidth => MathF.Ceiling(Unbroken.Width * 8) / 8;

    /// <summary>In the present width.</summary>
    public float PreferredHeight
    {
        get
        {
            var width = Rect.Width;
            if (!_wrap || width >= Unbroken.Width)
                return Unbroken.Height;
            if (_broken?.Width != width)
                _broken = (width, new TextLayout(_text, Readable, width, _withTags).Height);
            return _broken.Value.Height;
        }
    }

    /// <summary>The text as it is set in the present rectangle.</summary>
    public TextLayout Layout => LayoutIn(Rect.Size);

    private TextLayout Unbroken => _unbroken ??= new TextLayout(_text, Readable, withTags: _withTags);

    /// <summary>The style in a size that can be read.</summary>
    private TextStyle Readable
    {
        get
        {
            var least = _minReadableSize ??= ObjectOrNull is { } own ? ReadableText.MinSizeOn(own) : 0;
            return _style.Size > 0 && _style.Size < least ? Scaled(least) : _style;
        }
    }

    /// <summary>Every character of the text without its tags, in the rectangle's local coordinates, y growing
    /// upwards.</summary>
    public CharBox[] CharBoxes()
    {
        var boxes = Layout.CharBoxes();
        var corner = new Vector2(Rect.Min.X, Rect.Max.Y - Top(Layout, Rect.Height));
        for (var i = 0; i < boxes.Length; i++)
        {
            var (min, max, isBlank) = boxes[i];
            boxes[i] = new(corner + new Vector2(min.X, -max.Y), corner + new Vector2(max.X, -min.Y), isBlank);
        }

        return boxes;
    }

    public LayoutSize Measure(int axis) => new(0, axis == 0 ? PreferredWidth : PreferredHeight);

    protected internal override void Draw(in DrawArea area)
    {
        if (_text.Length == 0)
            return;
        var layout = LayoutIn(new(area.Width, area.Height));
        layout.Draw(area.Canvas, new(0, Top(layout, area.Height)), Colour, area.Alpha);
    }

    /// <summary>Letters reach a little beyond their lines, and texts that overflow further.</summary>
    protected internal override Padding Overflow
    {
        get
        {
            var size = Rect.Size;
            var beyond = _overflow == TextOverflow.Visible
                ? Vector2.Max(Vector2.Zero, new Vector2(LayoutIn(size).Width, LayoutIn(size).Height) - size)
                : Vector2.Zero;
            return new(beyond.X + Readable.Size / 4, beyond.Y + Readable.Size / 4);
        }
    }

    /// <summary>It may have been measured before it had its place.</summary>
    protected internal override void EnableStep()
    {
        base.EnableStep();
        FitToScale();
    }

    protected internal override void DestroyStep() => InvalidateLayout();

    internal void FitToScale()
    {
        if (_minReadableSize is not { } former)
            return;
        var least = ReadableText.MinSizeOn(Object);
        _minReadableSize = least;
        if (least != former && _style.Size < Math.Max(least, former))
            Change();
    }

    /// <summary>From the upper edge of the rectangle to that of the first line.</summary>
    private float Top(TextLayout layout, float height) => _vertical switch
    {
        VerticalAlignment.Middle => (height - layout.Height) / 2,
        VerticalAlignment.Bottom => height - layout.Height,
        VerticalAlignment.Baseline => height / 2 - layout.FirstBaseline,
        VerticalAlignment.Capline => (height + layout.CapHeight) / 2 - layout.FirstBaseline,
        VerticalAlignment.Geometry => height / 2 - layout.VisibleMiddle(),
        _ => 0,
    };

    private TextLayout LayoutIn(Vector2 size)
    {
        var dependsOnHeight = _minSize > 0 || _overflow == TextOverflow.Ellipsis;
        if (_shown is not null && _shownIn.X == size.X && (_shownIn.Y == size.Y || !dependsOnHeight))
            return _shown;
        _shown?.Release();
        _shownIn = size;
        var style = _minSize > 0 ? ShrinkToFit(size) : Readable;
        _shown = new TextLayout(_text, style, _wrap ? size.X : float.PositiveInfinity, _withTags);
        if (_shown.LineCount is > 1 and <= MaxBalanced)
        {
            _shown = _balancesLines || style.Align == HorizontalAlignment.Center
                ? Balanced(_shown, style, size)
                : WithoutOrphan(_shown, style, size);
        }

        if (_overflow == TextOverflow.Ellipsis)
            _shown.Cut((int)((size.Y + 0.5f) / _shown.LineHeight), size.X);
        _shown.AlignIn(size.X);
        return _shown;
    }

    /// <summary>A word that would stand alone on the last line gets the one before it for company, if that takes no
    /// more lines.</summary>
    private TextLayout WithoutOrphan(TextLayout full, in TextStyle style, Vector2 room)
    {
        if (full.WidthWithoutOrphan is not { } width || IsCut(full, room))
            return full;
        TextLayout tried = new(_text, style, width, _withTags);
        return tried.LineCount == full.LineCount && !tried.BreaksWords ? tried : full;
    }

    private bool IsCut(TextLayout full, Vector2 room) =>
        _overflow == TextOverflow.Ellipsis && full.Height > room.Y + 0.5f;

    /// <summary>Lines about as long as each other, so that the last one isn't a lonely word. It takes no more lines,
    /// and what would be cut off stays as it is.</summary>
    private TextLayout Balanced(TextLayout full, in TextStyle style, Vector2 room)
    {
        const float step = 4;
        if (IsCut(full, room))
            return full;
        var (low, high) = ((int)(full.Width / full.LineCount / step), (int)(full.Width / step) + 1);
        var best = full;
        while (low < high)
        {
            var middle = (low + high) / 2;
            TextLayout tried = new(_text, style, middle * step, _withTags);
            if (tried.LineCount <= full.LineCount && !tried.BreaksWords)
            {
                best = tried;
                high = middle;
            }
            else
            {
                low = middle + 1;
            }
        }

        return best;
    }

    /// <summary>The largest size, in steps of a quarter, at which everything fits.</summary>
    private TextStyle ShrinkToFit(Vector2 room)
    {
        var (low, high) = ((int)(_minSize * 4), (int)(Readable.Size * 4));
        // A line that has to be larger may also be higher.
        var height = room.Y * Readable.Size / _style.Size;
        while (low < high)
        {
            var middle = (low + high + 1) / 2;
            TextLayout tried = new(_text, Scaled(middle / 4f), _wrap ? room.X : float.PositiveInfinity, _withTags);
            if (!tried.BreaksWords && tried.Width <= room.X + 0.01f && tried.Height <= height + 0.01f)
                low = middle;
            else
                high = middle - 1;
        }

        return Scaled(low / 4f);
    }

    private TextStyle Scaled(float size) =>
        _style with { Size = size, LineHeight = _style.LineHeight * size / _style.Size };

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Change();
    }

    private void Change()
    {
        InvalidateLayout();
        InvalidateBounds();
        Stage.Current?.Layout.InvalidateSize(ObjectOrNull);
    }

    private void InvalidateLayout()
    {
        _unbroken = null;
        _broken = null;
        _shown?.Release();
        _shown = null;
    }
}
