namespace Engine;

/// <summary>Breaks shaped glyphs into lines that fit the width, and positions the glyphs in them.</summary>
internal sealed class LineBreaker(RichText text, List<Glyph> glyphs, float fontSize, float maxWidth)
{
    private readonly string _plain = text.Plain;
    private readonly List<TextLine> _lines = [];

    /// <summary>What tags have set up to the current glyph. When a line is broken, the tags behind the break are
    /// undone, and apply again in the next line.</summary>
    private (int NextMark, float Indent, HorizontalAlignment? Align) _tagState;

    /// <summary>The last position at which the current line can be broken.</summary>
    private (int Glyph, float Width, (int, float, HorizontalAlignment?) TagState) _break;

    /// <summary>Whether a word was too long for a line and had to be broken.</summary>
    public bool BreaksWords { get; private set; }

    public List<TextLine> Break()
    {
        var first = 0;
        while (first < glyphs.Count)
            first = AddLine(first);
        if (_plain.Length == 0 || _plain[^1] == '\n')
        {
            _lines.Add(new()
            {
                FirstGlyph = glyphs.Count, GlyphEnd = glyphs.Count, FirstChar = _plain.Length, CharEnd = _plain.Length,
                Width = 0, EndsParagraph = true,
            });
        }

        return _lines;
    }

    /// <summary>Adds the line that begins at this glyph. Returns the first glyph of the next line.</summary>
    private int AddLine(int first)
    {
        var x = _tagState.Indent;
        var width = 0f;
        var align = _tagState.Align;
        _break = (first, 0, _tagState);
        for (var i = first; i < glyphs.Count; i++)
        {
            var glyph = glyphs[i];
            var previousState = _tagState;
            x = ApplyMarks(glyph.CharIndex, x, isLineStart: i == first);
            if (_plain[glyph.CharIndex] == '\n')
            {
                SetPosition(i, x);
                return FinishLine(first, i + 1, width, align, endsParagraph: true);
            }

            var isBlank = char.IsWhiteSpace(_plain[glyph.CharIndex]) && _plain[glyph.CharIndex] != '\u00A0';
            if (!isBlank && x + glyph.Advance > maxWidth + 0.01f && i > first)
            {
                // Breaks the word at any character, but not between a letter and its accent.
                if (_break.Glyph == first && glyph.CharIndex != glyphs[i - 1].CharIndex)
                {
                    _break = (i, width, previousState);
                    BreaksWords = true;
                }

                if (_break.Glyph > first)
                {
                    _tagState = _break.TagState;
                    return FinishLine(first, _break.Glyph, _break.Width, align, endsParagraph: false);
                }
            }

            align = _tagState.Align;
            SetPosition(i, x);
            x += glyph.Advance;
            if (!isBlank)
                width = x;
            // A dash between words stays at the end of the line.
            if (isBlank ? !_plain.AsSpan(glyph.CharIndex + 1).StartsWith("– ") : MayEndLine(_plain[glyph.CharIndex]))
                _break = (i + 1, width, _tagState);
        }

        return FinishLine(first, glyphs.Count, width, align, endsParagraph: true);
    }

    private int FinishLine(int first, int end, float width, HorizontalAlignment? align, bool endsParagraph)
    {
        BidiOrder.Reorder(_plain, glyphs, first, end);
        _lines.Add(new()
        {
            FirstGlyph = first, GlyphEnd = end, FirstChar = glyphs[first].CharIndex,
            CharEnd = end < glyphs.Count ? glyphs[end].CharIndex : _plain.Length,
            Width = width, EndsParagraph = endsParagraph, Align = align,
        });
        return end;
    }

    private void SetPosition(int glyph, float x) => glyphs[glyph] = glyphs[glyph] with { X = x };

    private float ApplyMarks(int character, float x, bool isLineStart)
    {
        for (; _tagState.NextMark < text.LineMarks.Count && text.LineMarks[_tagState.NextMark].At <= character;
             _tagState.NextMark++)
        {
            switch (text.LineMarks[_tagState.NextMark].Mark)
            {
                case LineMark.Indent indent:
                    var isAtStart = isLineStart && x == _tagState.Indent;
                    _tagState.Indent = indent.By.ToUnits(fontSize, maxWidth);
                    x = isAtStart ? _tagState.Indent : Math.Max(x, _tagState.Indent);
                    break;
                case LineMark.Position position:
                    x = position.At.ToUnits(fontSize, maxWidth);
                    break;
                case LineMark.Align align:
                    _tagState.Align = align.To;
                    break;
            }
        }

        return x;
    }

    /// <summary>Whether a line can be broken after this character: a hyphen, a dash, or a letter of a script without
    /// spaces.</summary>
    private static bool MayEndLine(char c) =>
        c is '-' or '–' or '—' or '\u200B' or >= '\u3040' and <= '\u9FFF' or >= '\uF900' and <= '\uFAFF';
}
