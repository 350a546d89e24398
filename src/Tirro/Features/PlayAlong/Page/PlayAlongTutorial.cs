using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>The tutorial before the learner's first song.</summary>
internal static class PlayAlongTutorial
{
    /// <summary>The tutorial's key in the remote configuration, which can switch it off.</summary>
    public const string Key = "karaoke";

    /// <summary>Returns whether this learner hasn't seen the tutorial yet.</summary>
    public static bool IsDue(TirrookeData data) =>
        !data.TutorialShown && TutorialOverlays.IsTutorialAllowed(Key);

    /// <summary>Shows the tutorial, or the hint on baritone chords, if the learner hasn't seen it.</summary>
    public static void ShowIfDue(
        TuningType tuning, IMutableObservable<TirrookeData> data, PopupTutorials tutorial)
    {
        if (tutorial.IsRunning)
            return;
        if (IsDue(data.Value))
        {
            tutorial.Activate().LogErrors();
            return;
        }

        if (data.Value.BaritoneToastShown || tuning != TuningType.Baritone)
            return;
        ToastManager.Show("Chords are shown for your baritone ukulele.", endsWithPage: true);
        data.Swap(static current => current with { BaritoneToastShown = true });
    }

    /// <summary>Builds the tutorial, which pauses the song while it is open.</summary>
    public static PopupTutorials Build(RectNode rows, RectNode panel, TirrookeViewContent page) => TutorialScene.Build(
        [() => page.States.Interrupt()], [page.TutorialDone, () => page.States.Resume()],
        new(rows, "Follow the blue",
            "Blue fills the bars as the song plays. Change to a chord when it gets there. " +
            "The diagrams show your fingers how, the arrows your strumming hand.",
            "Next"),
        new(panel, "Take your time",
            "Slow the song down, and jump back to repeat a hard part.", "Let's play"));
}
