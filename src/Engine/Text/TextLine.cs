namespace Engine;

/// A line of a laid-out text: its glyphs, and the characters from which to which it shows.
internal sealed class TextLine
{
    public required int FirstGlyph { get; init; }
    public required int GlyphEnd { get; set; }
    public required int FirstChar { get; init; }
    public required int CharEnd { get; init; }

    /// From the left edge of the text, without blanks at its end.
    public required float Width { get; set; }

    /// Ends with a line feed, or is the last one.
    public required bool EndsParagraph { get; init; }

    /// By a tag; none as the whole text.
    public HorizontalAlignment? Align { get; init; }

    public float Baseline { get; set; }

    /// How far alignment has moved it.
    public float Shift { get; set; }

    /// The dots that stand for what was cut off.
    public Glyph? Ellipsis { get; set; }
}
