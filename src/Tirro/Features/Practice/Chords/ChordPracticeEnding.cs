using Tirro.UI;
using static Tirro.Practice.ChordPracticeViewContent;

namespace Tirro.Practice;

/// <summary>Writes the text at the end of an exercise with chords. It only praises what was heard.</summary>
internal static class ChordPracticeEnding
{
    /// <summary>Creates the end screen.</summary>
    /// <param name="exercise">The exercise that ended.</param>
    /// <param name="chords">The chords that were due.</param>
    /// <param name="played">The number of chords that were played, or in the quiz, found at the first try.</param>
    /// <param name="isHeard">Whether the microphone could hear them. If not, the learner has reported them.</param>
    public static EndScreenConfig CreateEndScreen(
        ExerciseTypes exercise, IReadOnlyList<IReadOnlyList<string>> chords, int played, bool isHeard) =>
        exercise switch
        {
            ExerciseTypes.ChordPractice => new()
            {
                Title = chords.Count == 1 ? "Chord Practice" : "Chord Challenge",
                Description = DescribePractice(chords, played, isHeard ? "heard" : "played"), Icon = "chord-grid",
                IsPraise = played > 0,
            },
            ExerciseTypes.ChordMinute => new()
            {
                Title = "Chord Minute", Description = DescribeChanges(chords[0], played, isHeard), Icon = "clock",
                IsPraise = played > 0,
            },
            _ => new()
            {
                Title = "Chord Quiz", Icon = "quiz", Description = DescribeQuiz(chords[0], played),
                IsPraise = 2 * played > chords[0].Count,
            },
        };

    private static string DescribeQuiz(IReadOnlyList<string> chords, int foundAtOnce)
    {
        if (foundAtOnce == 0)
            return $"You found {(chords.Count == 1 ? "it" : "them all")} in the end. Once more?";
        if (foundAtOnce < chords.Count)
        {
            var found = ChordPracticeInstructions.WriteNumber(foundAtOnce);
            return $"{char.ToUpperInvariant(found[0])}{found[1..]} of "
                + $"{ChordPracticeInstructions.WriteNumber(chords.Count)} at the first try.";
        }

        return chords.Distinct().Count() switch
        {
            1 => $"You found {ChordNames.GetPrintedName(chords[0])} by its diagram",
            var different => $"You found {ChordPracticeInstructions.WriteNumber(different)} chords by their diagrams",
        };
    }

    private static string DescribePractice(IReadOnlyList<IReadOnlyList<string>> chords, int played, string verb)
    {
        var due = chords.Sum(static group => group.Count);
        if (played == 0)
            return "We heard none this time. Pluck string by string: does each ring, and in tune?";
        if (played < due)
            return $"{played} of {due} chords {verb}";
        if (chords.SelectMany(static group => group).Distinct().Count() > 1)
            return $"All {due} chords {verb}";
        return $"{ChordNames.GetPrintedName(chords[0][0])} {verb} {(due == 1 ? "once" : $"{due} times")}";
    }

    /// <summary>Describes the changes between two chords. The first chord isn't a change.</summary>
    private static string DescribeChanges(IReadOnlyList<string> chords, int played, bool isHeard)
    {
        var first = ChordNames.GetPrintedName(chords[0]);
        var second = ChordNames.GetPrintedName(chords[1]);
        return (played, isHeard) switch
        {
            (0, false) => $"A minute of {first} and {second}. We couldn't listen this time.",
            (0, true) => "We heard none this time. Slowly is fine: one chord, then the other.",
            (1, false) => "One chord played. Next time, on to the other one.",
            (1, true) => "We heard one chord. Next time, on to the other one.",
            _ => (played == 2 ? "One change" : $"{played - 1} changes") + $" between {first} and {second}",
        };
    }
}
