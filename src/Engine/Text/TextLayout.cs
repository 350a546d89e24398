namespace Engine;

/// A text set into lines. Places are in units from the upper left corner, y growing downwards.
public sealed partial class TextLayout
{
    private const float Anywhere = 1e9f;

    private readonly List<Glyph> _glyphs = [];
    private readonly List<GlyphRun> _runs = [];
    private readonly List<TextLine> _lines;
    private readonly TextStyle _style;

    /// Lines are broken where the width ends; an endless width breaks only at line feeds.
    public TextLayout(string text, in TextStyle style, float width = float.PositiveInfinity, bool withTags = false)
    {
        _style = style;
        MarkedText marked = new(text, style, withTags);
        Plain = marked.Plain;
        Shaper.Shape(marked, style, width, _glyphs, _runs);
        _lines = new LineBreaker(Plain, _glyphs, marked.Marks, style.Size, Math.Min(width, Anywhere)).Break();
        var face = FontFace.Of(style.Weight);
        CapHeight = face.CapHeight * style.Size;
        LineHeight = style.LineHeight > 0 ? style.LineHeight : (face.Ascent + face.Descent) * style.Size;
        // The room that a line has above its letters it has below them too.
        var above = (LineHeight - (face.Ascent + face.Descent) * style.Size) / 2 + face.Ascent * style.Size;
        for (var i = 0; i < _lines.Count; i++)
        {
            _lines[i].Baseline = above + i * LineHeight;
            Width = Math.Max(Width, _lines[i].Width);
        }
    }

    /// The text without its tags.
    public string Plain { get; }

    /// Of the longest line.
    public float Width { get; }

    public float Height => _lines.Count * LineHeight;

    public float LineHeight { get; }

    public float CapHeight { get; }

    public float FirstBaseline => _lines[0].Baseline;

    public int LineCount => _lines.Count;

    /// What the first lines do not show is cut off, with dots at the end of the last one.
    public void Cut(int lines, float width)
    {
        lines = Math.Max(1, lines);
        if (_lines.Count <= lines && _lines[^1].Width <= width + 0.01f)
            return;
        var hasMore = _lines.Count > lines;
        if (hasMore)
            _lines.RemoveRange(lines, _lines.Count - lines);
        foreach (var line in _lines)
            if (line.Width > width + 0.01f || hasMore && line == _lines[^1])
                Cut(line, width);
    }

    private void Cut(TextLine line, float width)
    {
        if (line.GlyphEnd == line.FirstGlyph)
            return;
        List<Glyph> dots = [];
        Shaper.Shape(new MarkedText("…", _style, withTags: false), _style, width, dots, []);
        var room = width - dots[0].Advance;
        while (line.GlyphEnd > line.FirstGlyph + 1 && (EndOf(line.GlyphEnd - 1) > room || IsBlank(line.GlyphEnd - 1)))
            line.GlyphEnd--;
        var x = EndOf(line.GlyphEnd - 1);
        line.Ellipsis = dots[0] with { X = x, Run = _glyphs[line.GlyphEnd - 1].Run };
        line.Width = x + dots[0].Advance;
    }

    private float EndOf(int glyph) => _glyphs[glyph].X + _glyphs[glyph].Advance;

    private bool IsBlank(int glyph) => char.IsWhiteSpace(Plain[_glyphs[glyph].Char]);
}
