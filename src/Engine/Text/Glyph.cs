namespace Engine;

/// <summary>One shaped glyph: which character it begins, and the room it takes.</summary>
internal record struct Glyph(ushort Id, int Char, int Run, float Advance, float OffsetX, float OffsetY)
{
    /// <summary>From the left edge of the text.</summary>
    public float X;
}

/// <summary>Characters that are set in one face and style.</summary>
internal readonly record struct GlyphRun(FontFace Face, CharStyle Style, bool IsSign);
