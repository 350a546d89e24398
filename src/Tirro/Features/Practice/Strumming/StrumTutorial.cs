/*
 * Builds a popup tutorial of two steps, tied to the pattern and the panel of the screen. Begin
 * shows it only if the stored flag is unset and the overlay check allows it, while Explain skips
 * both checks. TutorialDone sets the flag that Begin reads.
 */
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Practice;

/// Explains the strumming page at the first visit, and whenever the learner asks.
internal sealed class StrumTutorial
{
    /// The key by which the remote configuration knows it.
    private const string Key = "strum";

    private readonly PopupTutorials _steps;

    public StrumTutorial(StrumPageScreen screen) => _steps = TutorialScene.Build(
        [], [TutorialDone],
        new(screen.Pattern.Rect, "Read it like a row of steps",
            "An arrow is a stroke, a dot means that your hand swings past the strings. Count aloud, it helps.", "Next",
            Next),
        new(screen.Panel.Rect, "Find your tempo",
            "Slow is good. Choose what plays along: a metronome, a ukulele or drums.", "Let's strum", Next));

    public SceneObject Object => _steps.Object;

    public void Begin()
    {
        if (!CoreModelLocator.CoreModel.Value.TirrookeData.StrummingTutorialShown
            && TutorialOverlays.IsTutorialAllowed(Key))
            Explain();
    }

    public void Explain()
    {
        // A request during a running tutorial is ignored, so it doesn't start over.
        if (!_steps.IsRunning)
            _steps.Activate().LogErrors();
    }

    /// <summary>
    /// The constructor passes this method on before _steps is assigned, so it must not be called
    /// until then.
    /// </summary>
    private void Next() => _steps.NextStep();

    private static void TutorialDone() => CoreModelLocator.CoreModel.CursorTirrookeData().Swap(
        static data => data with { StrummingTutorialShown = true });
}
