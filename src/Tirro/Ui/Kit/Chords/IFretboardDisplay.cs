namespace Tirro.UI;

/// <summary>Draws a chord diagram piece by piece. Strings are counted as in the chord tables, frets from 1.</summary>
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
