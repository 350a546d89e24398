/*
 * Lets the tutorial steer the tuner and shows where the explanations are found. BeginTutorial
 * starts it from StartStep; the public steps then change mode and string through the page state,
 * so the usual subscriptions update the view. Hints and listening pause from the setup until
 * TutorialDone, which stores that the tutorial was seen and opens the bubble.
 */
using Modules.Audio.Tuner;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tune;

/// What the page does while it is explained.
public sealed partial class TunePageViewContent
{
    private const float BubbleStays = 4;

    /// The learner's own tuning stays.
    public void SetupForTunerTutorial()
    {
        SetMode(TunerMode.Chromatic);
        SetActiveString(1);
        Listen(false);
    }

    public void TutorialStep2()
    {
        SetMode(TunerMode.Automatic);
        TunerTutorial?.NextStep();
    }

    public void TutorialStep3()
    {
        SetActiveString(0);
        TunerTutorial?.NextStep();
    }

    public void TutorialDone()
    {
        SceneData.OnTunerTutorialCompleted.Raise();
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TuneTutorialShown = true });
        Listen(true);
        OpenTunerInfoBubble();
    }

    /// It goes by itself.
    public void OpenTunerInfoBubble()
    {
        TunerInfoBubble?.Object.Active = true;
        TunerInfoBubble?.Appear();
        // If the bubble was closed meanwhile, CloseTunerInfoBubble finds it inactive and does
        // nothing.
        StartRoutine(CloseLater());

        IEnumerator<Wait> CloseLater()
        {
            yield return Wait.Seconds(BubbleStays);
            CloseTunerInfoBubble();
        }
    }

    /// And away again.
    public void OpenTunerInfo()
    {
        TunerInfo?.ToggleTutorialInfo();
        CloseTunerInfoBubble();
    }

    private void CloseTunerInfoBubble()
    {
        // Deactivated in the callback, so that the animation can play out first.
        if (TunerInfoBubble is { Object.Active: true } bubble)
            bubble.Disappear(() => bubble.Object.Active = false);
    }

    private void BeginTutorial()
    {
        // ApplyTunerType activates the tutorial for Standard alone, which is why StartStep
        // subscribes it before coming here.
        if (TunerTutorial is not { Object.Active: true } tutorial
            || CoreModelLocator.CoreModel.Value.TirrookeData.TuneTutorialShown
            || !TutorialOverlays.IsTutorialAllowed(Tune.TunerTutorial.Key))
            return;
        tutorial.Activate().LogErrors();
        SceneData.OnTunerTutorialStarted.Raise();
    }

    private void Listen(bool on)
    {
        HintText.IsShown = on;
        // Before the microphone has started, the object is left to StartMicrophone.
        if (_micActivated)
            TunerLogic.Object.Active = on;
    }
}
