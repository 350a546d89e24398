using System.Globalization;
using HarfBuzzSharp;

namespace Engine;

/// <summary>Converts the characters of a text to glyphs with their widths.</summary>
internal static class TextShaper
{
    private static readonly Feature[] NoFeatures = [];
    private static readonly Feature[] TabularDigits = [Feature.Parse("tnum")];

    /// <summary>Used with letter spacing, which ligatures would ignore.</summary>
    private static readonly Feature[] NoLigatures = [Feature.Parse("-liga"), Feature.Parse("-clig")];

    private static readonly HarfBuzzSharp.Buffer Buffer = new();

    /// <summary>Adds the glyphs and their runs to the lists. Relative lengths refer to the width
    /// <paramref name="maxWidth"/>.</summary>
    public static void Shape(RichText text, in TextStyle style, float maxWidth, List<Glyph> glyphs, List<GlyphRun> runs)
    {
        var plain = text.Plain;
        for (var s = 0; s < text.Styles.Count; s++)
        {
            var (from, charStyle) = text.Styles[s];
            var end = s + 1 < text.Styles.Count ? text.Styles[s + 1].From : plain.Length;
            while (from < end)
            {
                var isAccidental = AccidentalGlyphs.Has(plain[from]);
                var (to, face) = isAccidental
                    ? (FindEndOfAccidentals(plain, from, end), FontFace.Of(charStyle.Weight))
                    : FindNextRun(plain, from, end, charStyle);
                runs.Add(new(face, charStyle, isAccidental));
                if (isAccidental)
                    AddAccidentals(plain, from, to, runs, glyphs);
                else
                    AddGlyphs(plain, from, to, runs, style, glyphs);
                if (charStyle.Width.Value != 0)
                    SetWidths(glyphs, from, charStyle.Width.ToUnits(charStyle.Size, maxWidth));
                from = to;
            }
        }
    }

    private static int FindEndOfAccidentals(string plain, int from, int end)
    {
        while (from < end && AccidentalGlyphs.Has(plain[from]))
            from++;
        return from;
    }

    /// <summary>Returns how far the characters can be drawn with one font, and that font.</summary>
    private static (int To, FontFace Face) FindNextRun(string plain, int from, int end, in CharStyle charStyle)
    {
        var runFace = FontFace.Of(charStyle.Weight);
        var to = from;
        while (to < end && !AccidentalGlyphs.Has(plain[to]))
        {
            var isPair = to + 1 < end && char.IsSurrogatePair(plain[to], plain[to + 1]);
            var character = isPair ? char.ConvertToUtf32(plain[to], plain[to + 1]) : plain[to];
            var face = to > from && JoinsPrevious(character) ? runFace : ChooseFace(character, charStyle.Weight);
            if (to > from && face != runFace)
                break;
            runFace = face;
            to += isPair ? 2 : 1;
        }

        return (to, runFace);
    }

    private static FontFace ChooseFace(int character, FontWeight weight)
    {
        var preferred = FontFace.Of(weight);
        return character < 128 || preferred.Has(character) ? preferred : FallbackFonts.Find(character, weight)
            ?? preferred;
    }

    /// <summary>Whether the character belongs to the one before it, like accents and invisible joiners, and therefore
    /// takes its font.</summary>
    private static bool JoinsPrevious(int character) =>
        character >= 128 && CharUnicodeInfo.GetUnicodeCategory(character) is
            UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.Format;

    private static void AddGlyphs(
        string plain, int from, int to, List<GlyphRun> runs, in TextStyle style, List<Glyph> glyphs)
    {
        var (face, charStyle, _) = runs[^1];
        Buffer.ClearContents();
        Buffer.AddUtf16(plain.AsSpan(from, to - from));
        Buffer.GuessSegmentProperties();
        var isRightToLeft = BidiOrder.IsRightToLeft(plain[from]);
        Buffer.Direction = isRightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        face.Shape(Buffer, style.Tabular ? TabularDigits : style.LetterSpacing > 0.5f ? NoLigatures : NoFeatures);
        var scale = charStyle.Size / face.UnitsPerEm;
        var infos = Buffer.GetGlyphInfoSpan();
        var positions = Buffer.GetGlyphPositionSpan();
        for (var n = 0; n < infos.Length; n++)
        {
            // In the order of the characters, also for scripts that run from right to left.
            var i = isRightToLeft ? infos.Length - 1 - n : n;
            var charIndex = from + (int)infos[i].Cluster;
            // Control characters, such as line feeds and tabs, have no glyph, and would be shown as boxes.
            var isControl = char.IsControl(plain[charIndex]);
            glyphs.Add(new((ushort)(isControl ? 0 : infos[i].Codepoint), charIndex, runs.Count - 1,
                isControl ? 0 : positions[i].XAdvance * scale + style.LetterSpacing,
                positions[i].XOffset * scale, positions[i].YOffset * scale));
        }
    }

    private static void AddAccidentals(string plain, int from, int to, List<GlyphRun> runs, List<Glyph> glyphs)
    {
        for (var i = from; i < to; i++)
            glyphs.Add(new(0, i, runs.Count - 1, AccidentalGlyphs.GetAdvance(plain[i]) * runs[^1].Style.Size, 0, 0));
    }

    /// <summary>Gives all characters the same width, and centres them in it.</summary>
    private static void SetWidths(List<Glyph> glyphs, int from, float width)
    {
        for (var i = glyphs.Count - 1; i >= 0 && glyphs[i].CharIndex >= from; i--)
        {
            var glyph = glyphs[i];
            glyphs[i] = glyph with { OffsetX = glyph.OffsetX + (width - glyph.Advance) / 2, Advance = width };
        }
    }
}
