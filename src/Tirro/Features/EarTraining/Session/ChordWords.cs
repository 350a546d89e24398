using System.Text.RegularExpressions;

namespace Tirro.EarTraining;

/// <summary>Chords among other words.</summary>
internal static partial class ChordWords
{
    /// <summary>The chord that an answer names, as "Dm" in "ii (Dm)"; none in "Up".</summary>
    public static string? ChordIn(string answer)
    {
        var name = answer.IndexOf('(') is var from and >= 0 ? answer[(from + 1)..].TrimEnd(')') : answer;
        return EarTrainingChallenge.ExtendedChordName(name) != name ? name : null;
    }

    /// <summary>With the signs of a printed score.</summary>
    public static string ToPrintedSigns(string text) =>
        Accidental().Replace(text, static sign => sign.Value == "b" ? "\u266d" : "\u266f");

    [GeneratedRegex("(?<=(?<![A-Za-z])[A-G])[b#](?=m?(?![A-Za-z]))")]
    private static partial Regex Accidental();
}
