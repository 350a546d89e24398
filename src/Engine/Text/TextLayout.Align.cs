/*
 * Places each line horizontally in a box of a given width. AlignIn picks one case per line:
 * centred and right alignments only store a shift, which is added when positions are read, whereas
 * Stretch rewrites the glyph positions and the line's width in place. TextPicture takes over both
 * when it is built, so aligning must come before the first drawing.
 */
namespace Engine;

// Aligns the lines.
public sealed partial class TextLayout
{
    /// <summary>Aligns the lines in a box of this width. Called once.</summary>
    internal void AlignIn(float width)
    {
        foreach (var line in _lines)
        {
            var align = line.Align ?? _style.Align;
            line.Shift = align switch
            {
                HorizontalAlignment.Center => (width - line.Width) / 2,
                HorizontalAlignment.Right => width - line.Width,
                HorizontalAlignment.Geometry => FindGeometryShift(line, width),
                _ => 0,
            };
            if (align == HorizontalAlignment.Flush || (align == HorizontalAlignment.Justified && !line.EndsParagraph))
                Stretch(line, width);
        }
    }

    /// <summary>Returns the shift that centres the visible shapes of the letters.</summary>
    private float FindGeometryShift(TextLine line, float width)
    {
        var min = float.MaxValue;
        var max = float.MinValue;
        for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
        {
            if (MeasureBounds(_glyphs[i]) is { IsEmpty: false } bounds)
            {
                min = Math.Min(min, _glyphs[i].X + bounds.Left);
                max = Math.Max(max, _glyphs[i].X + bounds.Right);
            }
        }

        // With width 100 and shapes from 10 to 50 the shift is 20, which leaves 30 on both sides.
        // If nothing is visible, max stays below min.
        return max < min ? 0 : (width - max - min) / 2;
    }

    /// <summary>Widens the spaces of a line, so that it fills the width.</summary>
    private void Stretch(TextLine line, float width)
    {
        var blanks = 0;
        for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
        {
            if (IsBlank(i) && RightEdge(i) < line.Width)
                blanks++;
        }

        if (blanks == 0 || width <= line.Width)
            return;
        var shift = 0f;
        // 20 missing units over 4 blanks make steps of 5, so glyphs after the last blank move by
        // 20.
        var step = (width - line.Width) / blanks;
        for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
        {
            // Tested before the glyph moves, because the line's width is still the unstretched
            // one.
            var isInside = RightEdge(i) < line.Width;
            var glyph = _glyphs[i];
            _glyphs[i] = glyph with { X = glyph.X + shift };
            if (isInside && IsBlank(i))
                shift += step;
        }

        if (line.Ellipsis is { } dots)
            line.Ellipsis = dots with { X = dots.X + shift };
        line.Width = width;
    }
}
