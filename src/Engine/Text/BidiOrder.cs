namespace Engine;

/// <summary>Orders the glyphs of scripts that run from right to left, such as Hebrew and Arabic, also inside lines that
/// run from left to right.</summary>
internal static class BidiOrder
{
    public static bool IsRightToLeft(char c) =>
        c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFE';

    /// <summary>Reverses the parts of a line that run from right to left. Expects all glyphs in the order of their
    /// characters.</summary>
    public static void Reorder(string plain, List<Glyph> glyphs, int first, int end)
    {
        for (var i = first; i < end; i++)
        {
            if (IsRightToLeft(plain[glyphs[i].CharIndex]))
            {
                var last = FindLastGlyph(plain, glyphs, i, end);
                ReversePart(plain, glyphs, i, last + 1);
                i = last;
            }
        }
    }

    /// <summary>Positions the glyphs of a reordered line in the order of their characters again.</summary>
    public static void Undo(string plain, List<Glyph> glyphs, int first, int end)
    {
        for (var i = first; i < end; i++)
        {
            if (!IsRightToLeft(plain[glyphs[i].CharIndex]))
                continue;
            var last = FindLastGlyph(plain, glyphs, i, end);
            var x = glyphs[i..(last + 1)].Min(static glyph => glyph.X);
            for (; i <= last; i++)
            {
                glyphs[i] = glyphs[i] with { X = x };
                x += glyphs[i].Advance;
            }

            i = last;
        }
    }

    /// <summary>Returns the last glyph of the right-to-left part that begins at the first one. Spaces, signs and digits
    /// between its words belong to it.</summary>
    private static int FindLastGlyph(string plain, List<Glyph> glyphs, int first, int end)
    {
        var last = first;
        for (var i = first; i < end; i++)
        {
            var c = plain[glyphs[i].CharIndex];
            if (IsRightToLeft(c))
                last = i;
            else if (char.IsLetter(c))
                break;
        }

        return last;
    }

    private static void ReversePart(string plain, List<Glyph> glyphs, int first, int end)
    {
        var right = glyphs[end - 1].X + glyphs[end - 1].Advance;
        for (var i = first; i < end;)
        {
            // The digits of a number stay in their order.
            var next = i + 1;
            while (next < end && char.IsDigit(plain[glyphs[i].CharIndex])
                && char.IsDigit(plain[glyphs[next].CharIndex]))
            {
                next++;
            }

            for (var j = i; j < next; j++)
                right -= glyphs[j].Advance;
            var x = right;
            for (; i < next; i++)
            {
                glyphs[i] = glyphs[i] with { X = x };
                x += glyphs[i].Advance;
            }
        }
    }
}
