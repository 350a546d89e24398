/*
 * Runs a two-step popup tour of the profile, first the categories, then the level. Begin starts it
 * only while the stored flag is unset and tutorials are allowed for the key, whereas Explain
 * ignores both. TutorialDone, handed to the scene, stores the flag that stops Begin from then on.
 */
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Rewards;

/// Explains levels and stars at the first visit, and whenever the learner asks.
internal sealed class ProfileTutorial
{
    /// The key by which the remote configuration knows it.
    private const string Key = "profile";

    private readonly PopupTutorials _steps;

    public ProfileTutorial(RectNode level, RectNode categories) => _steps = TutorialScene.Build(
        [], [TutorialDone],
        new(categories, "Four ways to grow",
            "Whatever you play moves one of these on. For each new level a star waits on its card. Tap it.", "Next",
            Next),
        new(level, "Stars add up", "They all count here, towards your Ukelevel.", "Got it", Next));

    public SceneObject Object => _steps.Object;

    public void Begin()
    {
        if (!CoreModelLocator.CoreModel.Value.TirrookeData.ProfileTutorialShown && TutorialOverlays.IsTutorialAllowed(Key))
            Explain();
    }

    public void Explain()
    {
        // Asking again during the tour changes nothing, so the learner keeps their step.
        if (!_steps.IsRunning)
            _steps.Activate().LogErrors();
    }

    private void Next() => _steps.NextStep();

    private static void TutorialDone() => CoreModelLocator.CoreModel.CursorTirrookeData().Swap(
        static data => data with { ProfileTutorialShown = true });
}
