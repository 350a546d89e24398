using SkiaSharp;

namespace Engine;

/// <summary>The visible bounds of a character, and whether it is blank.</summary>
public readonly record struct CharBox(Vector2 Min, Vector2 Max, bool IsBlank);

// Finds characters by their position, and the other way round.
public sealed partial class TextLayout
{
    /// <summary>Returns the caret's position before this character: its left edge, and the top of its line.</summary>
    public Vector2 CaretAt(int index)
    {
        var lineIndex = _lines.Count - 1;
        while (lineIndex > 0 && _lines[lineIndex].FirstChar > index)
            lineIndex--;
        var line = _lines[lineIndex];
        var glyph = line.FirstGlyph;
        while (glyph < line.GlyphEnd && _glyphs[glyph].CharIndex < index)
            glyph++;
        var x = glyph < line.GlyphEnd ? ReadingEdge(glyph, end: false) : glyph > line.FirstGlyph
            ? ReadingEdge(glyph - 1, end: true) : 0;
        return new(x + line.Shift, lineIndex * LineHeight);
    }

    /// <summary>Returns the index of the character before which the caret goes when this point is pressed.</summary>
    public int IndexAt(Vector2 point)
    {
        var line = _lines[Math.Clamp((int)(point.Y / LineHeight), 0, _lines.Count - 1)];
        var nearestIndex = line.FirstChar;
        var nearestDistance = float.MaxValue;
        for (var i = line.FirstGlyph; i < line.GlyphEnd && PlainText[_glyphs[i].CharIndex] != '\n'; i++)
        {
            var signedDistance = point.X - line.Shift - _glyphs[i].X - _glyphs[i].Advance / 2;
            if (Math.Abs(signedDistance) >= nearestDistance)
                continue;
            nearestDistance = Math.Abs(signedDistance);
            // In scripts that run from right to left, the right half of a letter comes first.
            var isBefore = signedDistance < 0 != BidiOrder.IsRightToLeft(PlainText[_glyphs[i].CharIndex]);
            nearestIndex = isBefore ? _glyphs[i].CharIndex
                : i + 1 < line.GlyphEnd ? _glyphs[i + 1].CharIndex
                : line.CharEnd;
        }

        return nearestIndex;
    }

    /// <summary>Returns the edge at which reading the glyph begins or ends, which depends on the script's
    /// direction.</summary>
    private float ReadingEdge(int glyph, bool end) =>
        end == BidiOrder.IsRightToLeft(PlainText[_glyphs[glyph].CharIndex]) ? _glyphs[glyph].X : RightEdge(glyph);

    /// <summary>Returns the bounds of all characters in their order, for effects that animate them one by
    /// one.</summary>
    public CharBox[] FindCharBoxes()
    {
        var boxes = new CharBox[PlainText.Length];
        Array.Fill(boxes, new CharBox(default, default, IsBlank: true));
        foreach (var line in _lines)
        {
            for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
            {
                var bounds = MeasureBounds(_glyphs[i]);
                var origin = new Vector2(_glyphs[i].X + line.Shift, line.Baseline);
                var min = new Vector2(bounds.Left, bounds.Top);
                var max = new Vector2(bounds.Right, bounds.Bottom);
                boxes[_glyphs[i].CharIndex] = new(origin + min, origin + max, bounds.IsEmpty);
            }
        }

        return boxes;
    }

    /// <summary>Returns the middle between the highest and the lowest visible point.</summary>
    internal float VisibleMiddle()
    {
        var min = float.MaxValue;
        var max = float.MinValue;
        foreach (var box in FindCharBoxes())
        {
            if (!box.IsBlank)
            {
                min = Math.Min(min, box.Min.Y);
                max = Math.Max(max, box.Max.Y);
            }
        }

        return max < min ? Height / 2 : (min + max) / 2;
    }

    /// <summary>Returns the visible bounds of a glyph, relative to its origin on the baseline.</summary>
    private SKRect MeasureBounds(in Glyph glyph)
    {
        var (face, charStyle, isAccidental) = _runs[glyph.RunIndex];
        SKRect bounds;
        if (isAccidental)
        {
            var accidental = AccidentalGlyphs.GetPath(PlainText[glyph.CharIndex], charStyle.Weight).Bounds;
            bounds = new(
                accidental.Left * charStyle.Size, accidental.Top * charStyle.Size,
                accidental.Right * charStyle.Size, accidental.Bottom * charStyle.Size);
        }
        else
        {
            bounds = GlyphFonts.MeasureBounds(glyph.Id, face, charStyle);
        }

        if (!bounds.IsEmpty)
            bounds.Offset(glyph.OffsetX, -charStyle.Rise - glyph.OffsetY);
        return bounds;
    }
}
