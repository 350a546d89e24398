using Tirro.Learning;
using static Tirro.Practice.ChordPracticeViewContent;

namespace Tirro.Practice;

/// <summary>What is said at the end of an exercise with chords.</summary>
internal static class ChordPracticeEnding
{
    public static EndScreenConfig Of(ExerciseTypes exercise, IReadOnlyList<IReadOnlyList<string>> chords) =>
        (exercise, chords) switch
        {
            (ExerciseTypes.ChordPractice, [var only]) => new()
            {
                Title = "Chord Practice", Description = $"Play {only[0]} chord {only.Count} times", Icon = "chord-grid",
            },
            (ExerciseTypes.ChordPractice, _) => new()
            {
                Title = "Chord Challenge", Description = "Complete Chord Challenge", Icon = "chord-grid",
            },
            (ExerciseTypes.ChordMinute, [var both, ..]) => new()
            {
                Title = "Chord Minute", Description = $"Play {both[0]} and {both[1]} for one minute", Icon = "clock",
            },
            _ => new()
            {
                Title = "Chord Quiz", Description = "Recognize the diagrams of three different chords", Icon = "quiz",
            },
        };
}
