namespace Engine;

/// <summary>A line of a laid-out text: its glyphs, and the characters from which to which it shows.</summary>
internal sealed class TextLine
{
    public required int FirstGlyph { get; init; }
    public required int GlyphEnd { get; set; }
    public required int FirstChar { get; init; }
    public required int CharEnd { get; init; }

    /// <summary>From the left edge of the text, without blanks at its end.</summary>
    public required float Width { get; set; }

    /// <summary>Ends with a line feed, or is the last one.</summary>
    public required bool EndsParagraph { get; init; }

    /// <summary>By a tag; none as the whole text.</summary>
    public HorizontalAlignment? Align { get; init; }

    public float Baseline { get; set; }

    /// <summary>How far alignment has moved it.</summary>
    public float Shift { get; set; }

    /// <summary>The dots that stand for what was cut off.</summary>
    public Glyph? Ellipsis { get; set; }
}
