using HarfBuzzSharp;

namespace Engine;

/// Turns the characters of a text into glyphs with their widths.
internal static class Shaper
{
    private static readonly Feature[] Plain = [];
    private static readonly Feature[] Tabular = [Feature.Parse("tnum")];

    /// Letters that are set apart must not melt into one glyph.
    private static readonly Feature[] Apart = [Feature.Parse("-liga"), Feature.Parse("-clig")];

    private static readonly HarfBuzzSharp.Buffer Buffer = new();

    public static void Shape(MarkedText text, in TextStyle style, float width, List<Glyph> glyphs, List<GlyphRun> runs)
    {
        var plain = text.Plain;
        for (var s = 0; s < text.Styles.Count; s++)
        {
            var (from, look) = text.Styles[s];
            var end = s + 1 < text.Styles.Count ? text.Styles[s + 1].From : plain.Length;
            var face = FontFace.Of(look.Weight);
            while (from < end)
            {
                var (to, actual, isSign) = NextRun(plain, from, end, face);
                runs.Add(new(actual, look, isSign));
                if (isSign)
                    AddSigns(plain, from, to, runs.Count - 1, look, glyphs);
                else
                    AddGlyphs(plain, from, to, runs.Count - 1, actual, look, style, glyphs);
                if (look.Width.Value != 0)
                    SetWidths(glyphs, from, look.Width.In(look.Size, width));
                from = to;
            }
        }
    }

    /// As far as one face has the characters.
    private static (int To, FontFace Face, bool IsSign) NextRun(string plain, int from, int end, FontFace face)
    {
        var to = from;
        if (MusicSigns.Has(plain[from]))
        {
            while (to < end && MusicSigns.Has(plain[to]))
                to++;
            return (to, face, true);
        }

        FontFace? actual = null;
        while (to < end && !MusicSigns.Has(plain[to]))
        {
            var isPair = char.IsHighSurrogate(plain[to]) && to + 1 < plain.Length && char.IsLowSurrogate(plain[to + 1]);
            var character = isPair ? char.ConvertToUtf32(plain[to], plain[to + 1]) : plain[to];
            var has = character < 128 || face.Has(character) ? face : FontFace.FallbackFor(character) ?? face;
            if (actual is not null && has != actual)
                break;
            actual = has;
            to += isPair ? 2 : 1;
        }

        return (to, actual ?? face, false);
    }

    private static void AddGlyphs(
        string plain, int from, int to, int run, FontFace face, in CharStyle look, in TextStyle style, List<Glyph> glyphs)
    {
        Buffer.ClearContents();
        Buffer.AddUtf16(plain.AsSpan(from, to - from));
        Buffer.GuessSegmentProperties();
        Buffer.Direction = Direction.LeftToRight;
        face.Shape(Buffer, style.Tabular ? Tabular : style.LetterSpacing > 0.5f ? Apart : Plain);
        var scale = look.Size / face.UnitsPerEm;
        var infos = Buffer.GetGlyphInfoSpan();
        var places = Buffer.GetGlyphPositionSpan();
        for (var i = 0; i < infos.Length; i++)
        {
            var at = from + (int)infos[i].Cluster;
            // A line feed or tab has no picture, and its width would show as a box.
            var isControl = char.IsControl(plain[at]);
            glyphs.Add(new((ushort)(isControl ? 0 : infos[i].Codepoint), at, run,
                isControl ? 0 : places[i].XAdvance * scale + style.LetterSpacing,
                places[i].XOffset * scale, places[i].YOffset * scale));
        }
    }

    private static void AddSigns(string plain, int from, int to, int run, in CharStyle look, List<Glyph> glyphs)
    {
        for (var i = from; i < to; i++)
            glyphs.Add(new(0, i, run, MusicSigns.Advance(plain[i]) * look.Size, 0, 0));
    }

    /// All characters in cells of one width, each in the middle of its own.
    private static void SetWidths(List<Glyph> glyphs, int from, float width)
    {
        for (var i = glyphs.Count - 1; i >= 0 && glyphs[i].Char >= from; i--)
        {
            var glyph = glyphs[i];
            glyphs[i] = glyph with { OffsetX = glyph.OffsetX + (width - glyph.Advance) / 2, Advance = width };
        }
    }
}
