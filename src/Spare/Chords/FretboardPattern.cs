namespace Tirro.UI;

/// <summary>A fretboard pattern whose parts can be set one by one.</summary>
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
