namespace Engine;

/// One shaped glyph: which character it begins, and the room it takes.
internal record struct Glyph(ushort Id, int Char, int Run, float Advance, float OffsetX, float OffsetY)
{
    /// From the left edge of the text.
    public float X;
}

/// Characters that are set in one face and style.
internal readonly record struct GlyphRun(FontFace Face, CharStyle Style, bool IsSign);
