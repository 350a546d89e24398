using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The instructions of the exercises with chords.</summary>
internal static class ChordPracticeInstructions
{
    private static readonly string[] SmallNumbers =
        ["zero", "one", "two", "three", "four", "five", "six", "seven", "eight", "nine", "ten"];

    /// <summary>Asks for the chord at an index of its group. If the group only repeats one chord, the first text says
    /// how many times.</summary>
    public static string AskForChord(IReadOnlyList<string> group, int index, bool wantsPlucks)
    {
        var name = $"<b>{ChordNames.GetPrintedName(group[index])}</b>";
        if (index > 0 && group[index] == group[index - 1])
            return $"And {name} again!";
        var isRepeated = group.Count > 1 && group.Count < SmallNumbers.Length && group.All(other => other == group[0]);
        var times = isRepeated ? $" {WriteNumber(group.Count)} times" : "";
        return $"Let's {(wantsPlucks ? "pick" : "play")} {name}{times}!";
    }

    /// <summary>Introduces a group after the first one.</summary>
    public static string IntroduceGroup(IReadOnlyList<string> group, bool wantsPlucks) => group.Distinct().Skip(1).Any()
        ? "Now let's mix it up with more chords. This helps you learn chord changes!"
        : AskForChord(group, 0, wantsPlucks);

    /// <summary>Writes a number up to ten as a word.</summary>
    public static string WriteNumber(int number) =>
        number < SmallNumbers.Length ? SmallNumbers[number] : $"{number}";

    public static string RespondToChord(bool isPlayed) =>
        isPlayed ? "Good! Lay your hand on the strings." : "It will come. On to the next one.";

    public static string AskForChanges(IReadOnlyList<string> chords) =>
        $"Let's change between {ChordNames.GetPrintedName(chords[0])} and {ChordNames.GetPrintedName(chords[1])} "
        + "for one minute!";
}
