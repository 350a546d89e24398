namespace Engine;

/// <summary>Hebrew, Arabic and their relatives run from right to left, also in the middle of a line that does
/// not.</summary>
internal static class BidiOrder
{
    public static bool IsRightToLeft(char c) =>
        c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFE';

    /// <summary>Turns those parts of a line whose glyphs were placed from left to right in the order of their
    /// characters.</summary>
    public static void Reorder(string plain, List<Glyph> glyphs, int first, int end)
    {
        for (var i = first; i < end; i++)
        {
            if (IsRightToLeft(plain[glyphs[i].Char]))
            {
                var last = LastOf(plain, glyphs, i, end);
                ReversePart(plain, glyphs, i, last + 1);
                i = last;
            }
        }
    }

    /// <summary>Blanks, signs and figures between words of such a script go along with them.</summary>
    private static int LastOf(string plain, List<Glyph> glyphs, int first, int end)
    {
        var last = first;
        for (var i = first; i < end; i++)
        {
            var c = plain[glyphs[i].Char];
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
            // The figures of a number keep their order.
            var next = i + 1;
            while (next < end && char.IsDigit(plain[glyphs[i].Char]) && char.IsDigit(plain[glyphs[next].Char]))
                next++;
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
