namespace Engine;

/// Breaks shaped glyphs into lines no wider than the room there is, and gives each glyph its place in its line.
internal sealed class LineBreaker(string plain, List<Glyph> glyphs, List<(int At, LineMark Mark)> marks, float size, float room)
{
    private readonly List<TextLine> _lines = [];
    private float _indent;
    private HorizontalAlignment? _align;
    private int _nextMark;

    public List<TextLine> Break()
    {
        var first = 0;
        while (first < glyphs.Count)
            first = AddLine(first);
        if (plain.Length == 0 || plain[^1] == '\n')
            _lines.Add(new()
            {
                FirstGlyph = glyphs.Count, GlyphEnd = glyphs.Count, FirstChar = plain.Length, CharEnd = plain.Length,
                Width = 0, EndsParagraph = true,
            });
        return _lines;
    }

    private int AddLine(int first)
    {
        var x = _indent;
        var width = 0f;
        var (lastBreak, widthAtBreak) = (-1, 0f);
        var i = first;
        for (; i < glyphs.Count; i++)
        {
            x = Apply(glyphs[i].Char, x);
            var glyph = glyphs[i];
            var c = plain[glyph.Char];
            if (c == '\n')
            {
                Place(i, x);
                return Finish(first, i + 1, width, endsParagraph: true);
            }

            var isBlank = char.IsWhiteSpace(c) && c != '\u00A0';
            if (!isBlank && x + glyph.Advance > room + 0.01f && i > first)
            {
                var end = lastBreak > first ? lastBreak : i;
                return Finish(first, end, lastBreak > first ? widthAtBreak : width, endsParagraph: false);
            }

            Place(i, x);
            x += glyph.Advance;
            if (!isBlank)
                width = x;
            if (isBlank || c is '-' or '–' or '—' || IsIdeograph(c))
                (lastBreak, widthAtBreak) = (i + 1, width);
        }

        return Finish(first, i, width, endsParagraph: true);
    }

    private int Finish(int first, int end, float width, bool endsParagraph)
    {
        _lines.Add(new()
        {
            FirstGlyph = first, GlyphEnd = end, FirstChar = glyphs[first].Char,
            CharEnd = end < glyphs.Count ? glyphs[end].Char : plain.Length, Width = width, EndsParagraph = endsParagraph,
            Align = _align,
        });
        // What a tag had changed behind the break has to be read again for the next line.
        while (_nextMark > 0 && end < glyphs.Count && marks[_nextMark - 1].At >= glyphs[end].Char)
            _nextMark--;
        return end;
    }

    private void Place(int glyph, float x) => glyphs[glyph] = glyphs[glyph] with { X = x };

    private float Apply(int character, float x)
    {
        for (; _nextMark < marks.Count && marks[_nextMark].At <= character; _nextMark++)
            switch (marks[_nextMark].Mark)
            {
                case LineMark.Indent indent:
                    _indent = indent.By.In(size, float.IsInfinity(room) ? 0 : room);
                    x = Math.Max(x, _indent);
                    break;
                case LineMark.Place place:
                    x = place.At.In(size, float.IsInfinity(room) ? 0 : room);
                    break;
                case LineMark.Align align:
                    _align = align.To;
                    break;
            }

        return x;
    }

    private static bool IsIdeograph(char c) => c is >= '\u3040' and <= '\u9FFF' or >= '\uF900' and <= '\uFAFF';
}
