namespace Tirro.Tune;

/// <summary>Notes as the tuner calls them: always with sharps.</summary>
internal static class NoteNames
{
    private const int Lowest = 21;
    private const int Highest = 108;
    private static readonly string[] Letters = ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];
    private static readonly string[] Names =
        [.. Enumerable.Range(Lowest, Highest - Lowest + 1).Select(static n => $"{Letters[n % 12]} {n / 12 - 1}")];

    /// <summary>"C 4"; empty for what no instrument here can play.</summary>
    public static string Of(int note) => note is < Lowest or > Highest ? "" : Names[note - Lowest];

    /// <summary>"C" in whatever octave, also below the first one.</summary>
    public static string LetterOf(int note) => Letters[(note % 12 + 12) % 12];
}
