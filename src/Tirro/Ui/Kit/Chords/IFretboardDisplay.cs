namespace Tirro.UI;

/// <summary>Draws the parts of a chord diagram. String 0 is the rightmost one, as in the chord tables, and the first
/// visible fret is 1.</summary>
public interface IFretboardDisplay
{
    void SetFinger(int stringIndex, int fretIndex, string? label, FingerState fingerState, bool animate);

    void SetChordLabel(string? chordLabel);

    /// <summary>Sets the text below the diagram.</summary>
    void SetCaption(string? caption);

    /// <summary>Shows a text above a string, in place of its mark.</summary>
    void SetStringLabel(int stringIndex, string? label);

    void SetStringMark(int stringIndex, StringMarkState state);

    /// <summary>Marks a string as played or not.</summary>
    void StrokeString(int stringIndex, bool stroked);

    /// <summary>Sets the name below a string.</summary>
    void SetBottomStringLabel(int stringIndex, string? label);

    void SetShowNut(bool show);

    /// <summary>Sets the number beside the first visible fret.</summary>
    void SetFirstFretLabel(string? label);

    void Clear(bool animated);
}
