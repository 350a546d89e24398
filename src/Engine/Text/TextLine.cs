namespace Engine;

/// A line of a laid-out text: its glyphs, and the characters from which to which it shows.
internal sealed class TextLine
{
    public required int FirstGlyph { get; init; }
    public required int GlyphEnd { get; set; }
    public required int FirstChar { get; init; }
    public required int CharEnd { get; init; }

    /// Without blanks at its end.
    public required float Width { get; set; }

    /// Ends with a line feed, or is the last one.
    public required bool EndsParagraph { get; init; }

    public HorizontalAlignment? Align { get; init; }

    public float Baseline { get; set; }

    /// The dots that stand for what was cut off.
    public Glyph? Ellipsis { get; set; }
}
