namespace Engine;

/// <summary>A line of a text layout: its glyphs, and the range of its characters.</summary>
internal sealed class TextLine
{
    public required int FirstGlyph { get; init; }
    public required int GlyphEnd { get; set; }
    public required int FirstChar { get; init; }
    public required int CharEnd { get; init; }

    /// <summary>The width without spaces at the end, from the left edge of the text.</summary>
    public required float Width { get; set; }

    /// <summary>Whether the line ends with a line feed, or is the last one.</summary>
    public required bool EndsParagraph { get; init; }

    /// <summary>The alignment that a tag has set, or null for that of the whole text.</summary>
    public HorizontalAlignment? Align { get; init; }

    public float Baseline { get; set; }

    /// <summary>The distance by which the alignment has moved the line.</summary>
    public float Shift { get; set; }

    /// <summary>The ellipsis after a text that was cut off.</summary>
    public Glyph? Ellipsis { get; set; }
}
