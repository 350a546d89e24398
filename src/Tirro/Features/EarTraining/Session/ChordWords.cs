using System.Text.RegularExpressions;

namespace Tirro.EarTraining;

/// <summary>Finds and formats chord names in texts.</summary>
internal static partial class ChordWords
{
    /// <summary>Returns the chord in an answer, such as "Dm" in "ii (Dm)", or null if there is none.</summary>
    public static string? ChordIn(string answer)
    {
        var name = answer.IndexOf('(') is var from and >= 0 ? answer[(from + 1)..].TrimEnd(')') : answer;
        return EarTrainingChallenge.ExtendedChordName(name) != name ? name : null;
    }

    /// <summary>Returns the text with the musical symbols for sharp and flat.</summary>
    public static string ToPrintedSigns(string text) =>
        Accidental().Replace(text, static sign => sign.Value == "b" ? "\u266d" : "\u266f");

    [GeneratedRegex("(?<=(?<![A-Za-z])[A-G])[b#](?=m?(?![A-Za-z]))")]
    private static partial Regex Accidental();
}
