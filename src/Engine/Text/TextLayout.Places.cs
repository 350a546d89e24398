namespace Engine;

/// Where the characters are.
public sealed partial class TextLayout
{
    /// A character's corners, as seen, and whether there is anything to see.
    public readonly record struct CharBox(Vector2 Min, Vector2 Max, bool IsBlank);

    /// Where the caret stands before this character: its left edge, and the top of its line.
    public Vector2 CaretAt(int index, float width = 0)
    {
        var number = _lines.FindLastIndex(l => l.FirstChar <= index);
        var line = _lines[Math.Max(0, number)];
        var at = line.FirstGlyph;
        while (at < line.GlyphEnd && _glyphs[at].Char < index)
            at++;
        var x = at < line.GlyphEnd ? _glyphs[at].X : at > line.FirstGlyph ? EndOf(at - 1) : 0;
        return new(x + Shift(line, width), Math.Max(0, number) * LineHeight);
    }

    /// The character before which a caret set at this place stands.
    public int IndexAt(Vector2 place, float width = 0)
    {
        var line = _lines[Math.Clamp((int)(place.Y / LineHeight), 0, _lines.Count - 1)];
        var x = place.X - Shift(line, width);
        for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
            if (x < _glyphs[i].X + _glyphs[i].Advance / 2 || Plain[_glyphs[i].Char] == '\n')
                return _glyphs[i].Char;
        return line.CharEnd;
    }

    /// Every character in order, for effects that treat them one by one.
    public CharBox[] CharBoxes(float width = 0)
    {
        var boxes = new CharBox[Plain.Length];
        Array.Fill(boxes, new CharBox(default, default, true));
        foreach (var line in _lines)
            for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
            {
                var glyph = _glyphs[i];
                var bounds = BoundsOf(glyph);
                var origin = new Vector2(glyph.X + Shift(line, width), line.Baseline);
                boxes[glyph.Char] = new(
                    origin + new Vector2(bounds.Left, bounds.Top), origin + new Vector2(bounds.Right, bounds.Bottom),
                    bounds.IsEmpty);
            }

        return boxes;
    }

    /// The middle between the highest and the lowest point of what is seen.
    internal float SeenMiddle()
    {
        var (min, max) = (float.MaxValue, float.MinValue);
        foreach (var box in CharBoxes())
            if (!box.IsBlank)
                (min, max) = (Math.Min(min, box.Min.Y), Math.Max(max, box.Max.Y));
        return max < min ? Height / 2 : (min + max) / 2;
    }

    /// How far a line stands to the right of where it was set, in a box of this width.
    private float Shift(TextLine line, float width) => (line.Align ?? _style.Align) switch
    {
        _ when width <= 0 => 0,
        HorizontalAlignment.Center => (width - line.Width) / 2,
        HorizontalAlignment.Right => width - line.Width,
        HorizontalAlignment.Geometry => GeometryShift(line, width),
        _ => 0,
    };

    private float GeometryShift(TextLine line, float width)
    {
        var (min, max) = (float.MaxValue, float.MinValue);
        for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
            if (BoundsOf(_glyphs[i]) is { IsEmpty: false } seen)
                (min, max) = (Math.Min(min, _glyphs[i].X + seen.Left), Math.Max(max, _glyphs[i].X + seen.Right));
        return max < min ? 0 : (width - max - min) / 2;
    }

    /// How much each blank of a line grows so that the line is full.
    private float Stretch(TextLine line, float width)
    {
        var align = line.Align ?? _style.Align;
        if (width <= line.Width || !(align == HorizontalAlignment.Flush ||
            align == HorizontalAlignment.Justified && !line.EndsParagraph))
            return 0;
        var blanks = 0;
        for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
            if (IsBlank(i) && EndOf(i) < line.Width)
                blanks++;
        return blanks == 0 ? 0 : (width - line.Width) / blanks;
    }
}
