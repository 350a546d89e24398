/*
 * Carries the contents of a chord diagram as data that can be changed, where IFretboardDisplay
 * takes them as single calls. A new FretboardPattern starts with empty lists and texts instead of
 * null, so it can be read or filled at once.
 */
namespace Tirro.UI;

/// All that a fretboard can show, as plain data.
public interface IFretboardPattern
{
    IList<FretboardFingerDefinition> Fingers { get; set; }

    string ChordLabel { get; set; }

    string Caption { get; set; }

    IList<string> StringLabels { get; set; }

    IList<StringMarkState> StringMarks { get; set; }

    IList<bool> StrokeStrings { get; set; }

    string FirstFretLabel { get; set; }
}

/// <summary>
/// Compared by value: two definitions with the same four values are equal.
/// </summary>
public sealed record FretboardFingerDefinition(int StringIndex, int FretIndex, string Label, FingerState FingerState);

public sealed class FretboardPattern : IFretboardPattern
{
    public IList<FretboardFingerDefinition> Fingers { get; set; } = [];

    public string ChordLabel { get; set; } = "";

    public string Caption { get; set; } = "";

    public IList<string> StringLabels { get; set; } = [];

    public IList<StringMarkState> StringMarks { get; set; } = [];

    public IList<bool> StrokeStrings { get; set; } = [];

    public string FirstFretLabel { get; set; } = "";
}
