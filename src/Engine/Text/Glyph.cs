namespace Engine;

/// <summary>A shaped glyph, with the indices of its first character and of its run, and its width.</summary>
internal record struct Glyph(ushort Id, int CharIndex, int RunIndex, float Advance, float OffsetX, float OffsetY)
{
    /// <summary>The distance from the left edge of the text.</summary>
    public float X;
}

/// <summary>Consecutive characters with the same font and style.</summary>
internal readonly record struct GlyphRun(FontFace Face, CharStyle Style, bool IsAccidental);
