using Tirro.Model;
using Tirro.Shell;
using static Tirro.Practice.ChordPracticeViewContent;

namespace Tirro.Practice;

/// Explains an exercise with chords at the first visit, and whenever the learner asks.
internal sealed class ChordPracticeTutorial
{
    /// The key by which the remote configuration knows it.
    private const string Key = "chord_practice";

    private readonly ExerciseTypes _exercise;
    private readonly PopupTutorials _steps;

    public ChordPracticeTutorial(ExerciseTypes exercise, ChordPracticeScreen screen)
    {
        _exercise = exercise;
        var (title, words) = exercise switch
        {
            ExerciseTypes.ChordPractice => (
                "Play what you see",
                "Put your fingers where the dots are, and strum. Once the chord rings, the next one comes by itself."),
            ExerciseTypes.ChordMinute => (
                "Back and forth", "Play the framed chord, then the other one. Slow and clean is what counts."),
            // One line: below the three diagrams there is no room for more.
            _ => ("Find the chord", "Tap its diagram. You can try again."),
        };
        _steps = TutorialScene.Build(
            [], [TutorialDone],
            new TutorialPage(
                (screen.Quiz?.Answers ?? screen.Chords).Rect, title, words, "Let's play", () => _steps?.NextStep()));
    }

    public SceneObject Object => _steps.Object;

    private static TirrookeData Data => CoreModelLocator.CoreModel.Value.TirrookeData;

    private bool WasShown => _exercise switch
    {
        ExerciseTypes.ChordPractice => Data.ChordPracticeTutorialShown,
        ExerciseTypes.ChordMinute => Data.ChordMinuteTutorialShown,
        _ => Data.ChordQuizTutorialShown,
    };

    public void Begin()
    {
        if (!WasShown && TutorialOverlays.IsTutorialAllowed(Key))
            Explain();
    }

    public void Explain()
    {
        if (!_steps.IsRunning)
            _steps.Activate().LogErrors();
    }

    private void TutorialDone() => CoreModelLocator.CoreModel.CursorTirrookeData().Swap(data => _exercise switch
    {
        ExerciseTypes.ChordPractice => data with { ChordPracticeTutorialShown = true },
        ExerciseTypes.ChordMinute => data with { ChordMinuteTutorialShown = true },
        _ => data with { ChordQuizTutorialShown = true },
    });
}
