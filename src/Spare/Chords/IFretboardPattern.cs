namespace Tirro.UI;

/// <summary>A finger on a string, and how it is drawn.</summary>
public sealed record FretboardFingerDefinition(int StringIndex, int FretIndex, string Label, FingerState FingerState);

/// <summary>Everything that a fretboard can show, as plain data.</summary>
public interface IFretboardPattern
{
    IList<FretboardFingerDefinition> Fingers { get; set; }

    string ChordLabel { get; set; }

    string Caption { get; set; }

    IList<string> StringLabels { get; set; }

    IList<StringMarkState> StringMarks { get; set; }

    /// <summary>Whether each string is struck.</summary>
    IList<bool> StrokeStrings { get; set; }

    string FirstFretLabel { get; set; }
}
