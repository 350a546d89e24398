namespace Tirro.UI;

/// <summary>Draws the parts of a chord diagram. Strings are counted as in the chord tables, and frets from 1.</summary>
public interface IFretboardDisplay
{
    void SetFinger(int stringIndex, int fretIndex, string? label, FingerState fingerState, bool animate);

    void SetChordLabel(string? chordLabel);

    void SetCaption(string? caption);

    void SetStringLabel(int stringIndex, string? label);

    void SetStringMark(int stringIndex, StringMarkState state);

    void StrokeString(int stringIndex, bool stroked);

    void SetBottomStringLabel(int stringIndex, string? label);

    void SetShowNut(bool show);

    void SetFirstFretLabel(string? label);

    void Clear(bool animated);
}
