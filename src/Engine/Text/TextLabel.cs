namespace Engine;

/// <summary>Shows a text in its rectangle.</summary>
public class TextLabel : Graphic, ILayoutElement
{
    /// <summary>Only texts with at most this many lines are broken so that the lines have similar lengths.</summary>
    private const int MaxBalancedLines = 6;

    private string _text = "";
    private TextStyle _style = new(16);
    private VerticalAlignment _vertical = VerticalAlignment.Top;
    private TextOverflow _overflow;
    private bool _wraps = true;
    private bool _withTags = true;
    private bool _balancesLines;
    private float _minSize;
    private float? _minReadableSize;

    // Layouts are made when they are needed, and kept until something changes.
    private TextLayout? _unbroken;
    private (float Width, float Height)? _wrappedHeight;
    private TextLayout? _layout;
    private Vector2 _layoutSize;

    public string Text { get => _text; set => Set(ref _text, value ?? ""); }

    public TextStyle Style { get => _style; set => Set(ref _style, value); }

    /// <summary>The font size.</summary>
    public float Size { get => _style.Size; set => Style = _style with { Size = value }; }

    public FontWeight Weight { get => _style.Weight; set => Style = _style with { Weight = value }; }

    /// <summary>The distance between baselines, or 0 for that of the typeface.</summary>
    public float LineHeight { get => _style.LineHeight; set => Style = _style with { LineHeight = value }; }

    public HorizontalAlignment Align { get => _style.Align; set => Style = _style with { Align = value }; }

    public VerticalAlignment VerticalAlign { get => _vertical; set => Set(ref _vertical, value); }

    public TextOverflow OverflowMode { get => _overflow; set => Set(ref _overflow, value); }

    /// <summary>Whether lines are broken at the rectangle's edge.</summary>
    public bool Wrap { get => _wraps; set => Set(ref _wraps, value); }

    /// <summary>Whether lines are broken so that they have similar lengths. Centred texts always are.</summary>
    public bool BalancesLines { get => _balancesLines; set => Set(ref _balancesLines, value); }

    /// <summary>Whether tags are interpreted. False for texts that users have typed and for those from
    /// outside.</summary>
    public bool WithTags { get => _withTags; set => Set(ref _withTags, value); }

    /// <summary>If above 0, the font size is reduced down to this size until the text fits.</summary>
    public float MinSize { get => _minSize; set => Set(ref _minSize, value); }

    /// <summary>The width of the text without line breaks. Rounded up, so that the text fits a rectangle of this
    /// width.</summary>
    public float PreferredWidth => MathF.Ceiling(Unbroken.Width * 8) / 8;

    /// <summary>The height of the text at the rectangle's current width.</summary>
    public float PreferredHeight
    {
        get
        {
            var width = Rect.Width;
            if (!_wraps || width >= Unbroken.Width)
                return Unbroken.Height;
            if (_wrappedHeight?.Width != width)
                _wrappedHeight = (width, new TextLayout(_text, ReadableStyle, width, _withTags).Height);
            return _wrappedHeight.Value.Height;
        }
    }

    /// <summary>The layout in the current rectangle.</summary>
    public TextLayout Layout => LayoutIn(Rect.Size);

    private TextLayout Unbroken => _unbroken ??= new TextLayout(_text, ReadableStyle, withTags: _withTags);

    /// <summary>The style with a font size that is at least the minimum.</summary>
    private TextStyle ReadableStyle
    {
        get
        {
            var minSize = _minReadableSize ??= ObjectOrNull is { } owner ? ReadableText.MinSizeOn(owner) : 0;
            return _style.Size > 0 && _style.Size < minSize ? WithSize(minSize) : _style;
        }
    }

    /// <summary>Returns the bounds of all characters, without tags, in the rectangle's local coordinates, where y
    /// points up.</summary>
    public CharBox[] FindCharBoxes()
    {
        var boxes = Layout.FindCharBoxes();
        var corner = new Vector2(Rect.Min.X, Rect.Max.Y - FindTop(Layout, Rect.Height));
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
        layout.Draw(area.Canvas, new(0, FindTop(layout, area.Height)), Colour, area.Alpha);
    }

    /// <summary>How far letters can extend beyond the rectangle, and texts that don't fit it.</summary>
    protected internal override Padding Overflow
    {
        get
        {
            var size = Rect.Size;
            var beyond = _overflow == TextOverflow.Visible
                ? Vector2.Max(Vector2.Zero, new Vector2(LayoutIn(size).Width, LayoutIn(size).Height) - size)
                : Vector2.Zero;
            return new(beyond.X + ReadableStyle.Size / 4, beyond.Y + ReadableStyle.Size / 4);
        }
    }

    /// <summary>Measures the text again if its minimum size has changed: it may have been measured before it had its
    /// parent.</summary>
    protected internal override void EnableStep()
    {
        base.EnableStep();
        FitToScale();
    }

    protected internal override void DestroyStep() => InvalidateLayout();

    /// <summary>Lays the text out again if its minimum readable size has changed.</summary>
    internal void FitToScale()
    {
        if (_minReadableSize is not { } previousMinSize)
            return;
        var minSize = ReadableText.MinSizeOn(Object);
        _minReadableSize = minSize;
        if (minSize != previousMinSize && _style.Size < Math.Max(minSize, previousMinSize))
            InvalidateText();
    }

    /// <summary>Returns the distance from the rectangle's upper edge to the first line.</summary>
    private float FindTop(TextLayout layout, float height) => _vertical switch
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
        if (_layout is not null && _layoutSize.X == size.X && (_layoutSize.Y == size.Y || !dependsOnHeight))
            return _layout;
        _layout?.Release();
        _layoutSize = size;
        var style = _minSize > 0 ? ShrinkToFit(size) : ReadableStyle;
        _layout = new TextLayout(_text, style, _wraps ? size.X : float.PositiveInfinity, _withTags);
        if (_layout.LineCount is > 1 and <= MaxBalancedLines)
        {
            _layout = _balancesLines || style.Align == HorizontalAlignment.Center
                ? BalanceLines(_layout, style, size)
                : AvoidOrphan(_layout, style, size);
        }

        if (_overflow == TextOverflow.Ellipsis)
            _layout.Truncate((int)((size.Y + 0.5f) / _layout.LineHeight), size.X);
        _layout.AlignIn(size.X);
        return _layout;
    }

    /// <summary>Breaks the last line earlier if it has only one word, unless that takes more lines.</summary>
    private TextLayout AvoidOrphan(TextLayout full, in TextStyle style, Vector2 available)
    {
        if (full.WidthWithoutOrphan is not { } width || IsCut(full, available))
            return full;
        TextLayout candidate = new(_text, style, width, _withTags);
        return candidate.LineCount == full.LineCount && !candidate.BreaksWords ? candidate : full;
    }

    private bool IsCut(TextLayout full, Vector2 available) =>
        _overflow == TextOverflow.Ellipsis && full.Height > available.Y + 0.5f;

    /// <summary>Breaks the text so that the lines have similar lengths, in the same number of lines. Texts that are cut
    /// off stay as they are.</summary>
    private TextLayout BalanceLines(TextLayout full, in TextStyle style, Vector2 available)
    {
        const float step = 4;
        if (IsCut(full, available))
            return full;
        var low = (int)(full.Width / full.LineCount / step);
        var high = (int)(full.Width / step) + 1;
        var best = full;
        while (low < high)
        {
            var middle = (low + high) / 2;
            TextLayout candidate = new(_text, style, middle * step, _withTags);
            if (candidate.LineCount <= full.LineCount && !candidate.BreaksWords)
            {
                best = candidate;
                high = middle;
            }
            else
            {
                low = middle + 1;
            }
        }

        return best;
    }

    /// <summary>Returns the largest font size, in steps of a quarter, at which everything fits.</summary>
    private TextStyle ShrinkToFit(Vector2 available)
    {
        var low = (int)(_minSize * 4);
        var high = (int)(ReadableStyle.Size * 4);
        // If the minimum size makes the text larger, its line can also be higher.
        var height = available.Y * ReadableStyle.Size / _style.Size;
        while (low < high)
        {
            var middle = (low + high + 1) / 2;
            TextLayout candidate = new(
                _text, WithSize(middle / 4f), _wraps ? available.X : float.PositiveInfinity, _withTags);
            if (!candidate.BreaksWords && candidate.Width <= available.X + 0.01f && candidate.Height <= height + 0.01f)
                low = middle;
            else
                high = middle - 1;
        }

        return WithSize(low / 4f);
    }

    private TextStyle WithSize(float size) =>
        _style with { Size = size, LineHeight = _style.LineHeight * size / _style.Size };

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        InvalidateText();
    }

    private void InvalidateText()
    {
        InvalidateLayout();
        InvalidateBounds();
        Stage.Current?.Layout.InvalidateSize(ObjectOrNull);
    }

    private void InvalidateLayout()
    {
        _unbroken = null;
        _wrappedHeight = null;
        _layout?.Release();
        _layout = null;
    }
}
