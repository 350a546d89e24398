using SkiaSharp;

namespace Engine;

/// <summary>A text that is broken into lines. Positions are in units from the upper left corner, and y points
/// down.</summary>
public sealed partial class TextLayout
{
    private readonly List<Glyph> _glyphs = [];
    private readonly List<GlyphRun> _runs = [];
    private readonly List<TextLine> _lines;
    private readonly TextStyle _style;
    private TextPicture? _picture;

    /// <summary>Lays out the text. With an infinite width, lines end only at line feeds.</summary>
    public TextLayout(string text, in TextStyle style, float width = float.PositiveInfinity, bool withTags = false)
    {
        _style = style;
        RichText richText = new(text, style, withTags);
        PlainText = richText.Plain;
        TextShaper.Shape(richText, style, width, _glyphs, _runs);
        LineBreaker breaker = new(richText, _glyphs, style.Size, width);
        _lines = breaker.Break();
        BreaksWords = breaker.BreaksWords;
        var face = FontFace.Of(style.Weight);
        CapHeight = face.CapHeight * style.Size;
        LineHeight = style.LineHeight > 0 ? style.LineHeight : (face.Ascent + face.Descent) * style.Size;
        // The extra line height is divided equally above and below the letters.
        var firstBaseline = (LineHeight - (face.Ascent + face.Descent) * style.Size) / 2 + face.Ascent * style.Size;
        for (var i = 0; i < _lines.Count; i++)
        {
            _lines[i].Baseline = firstBaseline + i * LineHeight;
            Width = Math.Max(Width, _lines[i].Width);
        }
    }

    /// <summary>The text without its tags.</summary>
    public string PlainText { get; }

    /// <summary>The left edge of the line that begins furthest to the left.</summary>
    internal float Left => _lines.Min(static line => line.Shift);

    /// <summary>The width of the longest line.</summary>
    public float Width { get; }

    public float Height => _lines.Count * LineHeight;

    public float LineHeight { get; }

    public float CapHeight { get; }

    public float FirstBaseline => _lines[0].Baseline;

    public int LineCount => _lines.Count;

    /// <summary>Whether a word was too long for its line and had to be broken.</summary>
    internal bool BreaksWords { get; }

    /// <summary>The width at which the last line would have more than one word. Null if it has already, or if it is a
    /// paragraph of its own.</summary>
    internal float? WidthWithoutOrphan
    {
        get
        {
            if (_lines.Count < 2 || _lines[^2].EndsParagraph)
                return null;
            var lastText = PlainText[_lines[^1].FirstChar.._lines[^1].CharEnd].TrimEnd();
            return lastText.Any(char.IsWhiteSpace) ? null : _lines[^2].Width - 0.5f;
        }
    }

    /// <summary>Cuts off everything after this number of lines, and adds an ellipsis.</summary>
    internal void Truncate(int lines, float width)
    {
        lines = Math.Max(1, lines);
        var hasMore = _lines.Count > lines;
        if (hasMore)
            _lines.RemoveRange(lines, _lines.Count - lines);
        foreach (var line in _lines)
        {
            if (line.Width > width + 0.01f || (hasMore && line == _lines[^1]))
                Truncate(line, width);
        }
    }

    /// <summary>Draws the text, with the upper left corner of its box at this point.</summary>
    internal void Draw(SKCanvas canvas, Vector2 corner, Colour colour, float alpha) =>
        (_picture ??= new(PlainText, _glyphs, _runs, _lines)).Draw(canvas, corner, colour, alpha);

    internal void Release()
    {
        _picture?.Dispose();
        _picture = null;
    }

    private void Truncate(TextLine line, float width)
    {
        var end = line.GlyphEnd;
        if (end == line.FirstGlyph)
            return;
        // The ellipsis has the style of the letters before it.
        var charStyle = _runs[_glyphs[end - 1].RunIndex].Style;
        List<Glyph> dots = [];
        var style = _style with { Size = charStyle.Size, Weight = charStyle.Weight };
        TextShaper.Shape(new RichText("…", style, withTags: false), style, width, dots, _runs);
        _runs[^1] = _runs[^1] with { Style = charStyle };
        // What comes last in reading order is cut off, wherever it stands in the line.
        BidiOrder.Undo(PlainText, _glyphs, line.FirstGlyph, end);
        while (end > line.FirstGlyph + 1 && (RightEdge(end - 1) + dots[0].Advance > width || IsBlank(end - 1)))
            end--;
        var right = RightEdge(end - 1);
        line.GlyphEnd = end;
        line.Ellipsis = dots[0] with { X = right };
        line.Width = right + dots[0].Advance;
        BidiOrder.Reorder(PlainText, _glyphs, line.FirstGlyph, end);
        if (BidiOrder.IsRightToLeft(PlainText[_glyphs[end - 1].CharIndex]))
            MoveEllipsisToLeft(line, dots[0]);
    }

    /// <summary>Places the ellipsis where a text that ends from right to left would go on: at the left of its last
    /// part.</summary>
    private void MoveEllipsisToLeft(TextLine line, in Glyph dots)
    {
        var left = _glyphs[line.GlyphEnd - 1].X;
        line.Ellipsis = dots with { X = left };
        for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
        {
            if (_glyphs[i].X >= left)
                _glyphs[i] = _glyphs[i] with { X = _glyphs[i].X + dots.Advance };
        }
    }

    private float RightEdge(int glyph) => _glyphs[glyph].X + _glyphs[glyph].Advance;

    private bool IsBlank(int glyph) => char.IsWhiteSpace(PlainText[_glyphs[glyph].CharIndex]);
}
