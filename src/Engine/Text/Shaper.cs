using System.Globalization;
using HarfBuzzSharp;

namespace Engine;

/// <summary>Converts the characters of a text to glyphs with their widths.</summary>
internal static class Shaper
{
    private static readonly Feature[] Plain = [];
    private static readonly Feature[] Tabular = [Feature.Parse("tnum")];

    /// <summary>Used with letter spacing, which ligatures would ignore.</summary>
    private static readonly Feature[] NoLigatures = [Feature.Parse("-liga"), Feature.Parse("-clig")];

    private static readonly HarfBuzzSharp.Buffer Buffer = new();

    /// <summary>Adds the glyphs and their runs to the lists. Relative lengths refer to the width
    /// <paramref name="room"/>.</summary>
    public static void Shape(RichText text, in TextStyle style, float room, List<Glyph> glyphs, List<GlyphRun> runs)
    {
        var plain = text.Plain;
        for (var s = 0; s < text.Styles.Count; s++)
        {
            var (from, look) = text.Styles[s];
            var end = s + 1 < text.Styles.Count ? text.Styles[s + 1].From : plain.Length;
            while (from < end)
            {
                var isAccidental = AccidentalGlyphs.Has(plain[from]);
                var (to, face) = isAccidental
                    ? (EndOfAccidentals(plain, from, end), FontFace.Of(look.Weight))
                    : NextRun(plain, from, end, look);
                runs.Add(new(face, look, isAccidental));
                if (isAccidental)
                    AddAccidentals(plain, from, to, runs, glyphs);
                else
                    AddGlyphs(plain, from, to, runs, style, glyphs);
                if (look.Width.Value != 0)
                    SetWidths(glyphs, from, look.Width.ToUnits(look.Size, room));
                from = to;
            }
        }
    }

    private static int EndOfAccidentals(string plain, int from, int end)
    {
        while (from < end && AccidentalGlyphs.Has(plain[from]))
            from++;
        return from;
    }

    /// <summary>Returns how far the characters can be drawn with one font, and that font.</summary>
    private static (int To, FontFace Face) NextRun(string plain, int from, int end, in CharStyle look)
    {
        var actual = FontFace.Of(look.Weight);
        var to = from;
        while (to < end && !AccidentalGlyphs.Has(plain[to]))
        {
            var isPair = to + 1 < end && char.IsSurrogatePair(plain[to], plain[to + 1]);
            var character = isPair ? char.ConvertToUtf32(plain[to], plain[to + 1]) : plain[to];
            var face = to > from && JoinsOthers(character) ? actual : FaceFor(character, look.Weight);
            if (to > from && face != actual)
                break;
            actual = face;
            to += isPair ? 2 : 1;
        }

        return (to, actual);
    }

    private static FontFace FaceFor(int character, FontWeight weight)
    {
        var own = FontFace.Of(weight);
        return character < 128 || own.Has(character) ? own : FallbackFonts.Find(character, weight) ?? own;
    }

    /// <summary>Whether the character belongs to the one before it, like accents and invisible joiners, and therefore
    /// takes its font.</summary>
    private static bool JoinsOthers(int character) =>
        character >= 128 && CharUnicodeInfo.GetUnicodeCategory(character) is
            UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.Format;

    private static void AddGlyphs(
        string plain, int from, int to, List<GlyphRun> runs, in TextStyle style, List<Glyph> glyphs)
    {
        var (face, look, _) = runs[^1];
        Buffer.ClearContents();
        Buffer.AddUtf16(plain.AsSpan(from, to - from));
        Buffer.GuessSegmentProperties();
        var isTurned = BidiOrder.IsRightToLeft(plain[from]);
        Buffer.Direction = isTurned ? Direction.RightToLeft : Direction.LeftToRight;
        face.Shape(Buffer, style.Tabular ? Tabular : style.LetterSpacing > 0.5f ? NoLigatures : Plain);
        var scale = look.Size / face.UnitsPerEm;
        var infos = Buffer.GetGlyphInfoSpan();
        var places = Buffer.GetGlyphPositionSpan();
        for (var n = 0; n < infos.Length; n++)
        {
            // In the order of the characters, also for scripts that run from right to left.
            var i = isTurned ? infos.Length - 1 - n : n;
            var at = from + (int)infos[i].Cluster;
            // Control characters, such as line feeds and tabs, have no glyph, and would be shown as boxes.
            var isControl = char.IsControl(plain[at]);
            glyphs.Add(new((ushort)(isControl ? 0 : infos[i].Codepoint), at, runs.Count - 1,
                isControl ? 0 : places[i].XAdvance * scale + style.LetterSpacing,
                places[i].XOffset * scale, places[i].YOffset * scale));
        }
    }

    private static void AddAccidentals(string plain, int from, int to, List<GlyphRun> runs, List<Glyph> glyphs)
    {
        for (var i = from; i < to; i++)
            glyphs.Add(new(0, i, runs.Count - 1, AccidentalGlyphs.Advance(plain[i]) * runs[^1].Style.Size, 0, 0));
    }

    /// <summary>Gives all characters the same width, and centres them in it.</summary>
    private static void SetWidths(List<Glyph> glyphs, int from, float width)
    {
        for (var i = glyphs.Count - 1; i >= 0 && glyphs[i].Char >= from; i--)
        {
            var glyph = glyphs[i];
            glyphs[i] = glyph with { OffsetX = glyph.OffsetX + (width - glyph.Advance) / 2, Advance = width };
        }
    }
}
