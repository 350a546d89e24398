/*
 * Pairs each exercise's introductory words with the saved flag that says it was shown.
 * ChordPracticeViewContent builds one for its screen, runs it at the first visit, and lets the
 * screen run it again.
 */
using Tirro.Shell;
using static Tirro.Practice.ChordPracticeViewContent;

namespace Tirro.Practice;

/// <summary>Explains each exercise with chords when the learner first opens it.</summary>
internal static class ChordPracticeTutorial
{
    /// <summary>
    /// The exercises share this key, but each reads and sets its own flag, so seeing one
    /// introduction leaves the others unseen.
    /// </summary>
    private const string Key = "chord_practice";

    /// <summary>
    /// The quiz is the default case, so a new exercise type gets its words and flag until it has an
    /// arm here.
    /// </summary>
    public static PageTutorial Build(ExerciseTypes exercise, ChordPracticeScreen screen) => exercise switch
    {
        ExerciseTypes.ChordPractice => new(
            Key, static data => data.ChordPracticeTutorialShown,
            static data => data with { ChordPracticeTutorialShown = true },
            CreatePage(
                screen, "Play what you see",
                "Put your fingers where the dots are, and strum. Once we hear the chord, the next one comes. "
                + "Not heard? After a while you can tap Next.")),
        ExerciseTypes.ChordMinute => new(
            Key, static data => data.ChordMinuteTutorialShown,
            static data => data with { ChordMinuteTutorialShown = true },
            CreatePage(
                screen, "Back and forth",
                "Play the framed chord, then the other one. Slow and clean is what counts.")),
        _ => new(
            Key, static data => data.ChordQuizTutorialShown,
            static data => data with { ChordQuizTutorialShown = true },
            // One line only, since there is no space for more below the three diagrams.
            CreatePage(screen, "Find the chord", "Tap its diagram. You can try again.")),
    };

    /// <summary>
    /// Uses the quiz's answers if there is a quiz, otherwise the parent of the first item, and
    /// Chords only if that item has no parent.
    /// </summary>
    private static TutorialPage CreatePage(ChordPracticeScreen screen, string title, string text) =>
        new((screen.Quiz?.Answers ?? screen.Items[0].Object.Parent ?? screen.Chords).Rect, title, text, "Let's play");
}
