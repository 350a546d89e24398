using Modules.Audio.Tuner;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// <summary>What the page explains before the learner's first song.</summary>
internal static class PlayAlongTutorial
{
    /// <summary>The key by which the remote configuration knows it.</summary>
    public const string Key = "karaoke";

    /// <summary>Nobody has explained a song to this learner.</summary>
    public static bool IsDue(TirrookeData data) =>
        !data.TutorialShown && TutorialOverlays.IsTutorialAllowed(Key);

    /// <summary>What the learner has not been told yet, one thing after the other.</summary>
    public static void Explain(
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
        ToastManager.Show("Chords are shown for your baritone ukulele.");
        data.Swap(static known => known with { BaritoneToastShown = true });
    }

    /// <summary>A song that was begun quickly waits until all is read.</summary>
    public static PopupTutorials Build(RectNode rows, RectNode panel, TirrookeViewContent page) => TutorialScene.Build(
        [() => page.States.Interrupt()], [page.TutorialDone, () => page.States.Resume()],
        new(rows, "Follow the blue",
            "Blue fills the bars as the song plays. Change to a chord when it gets there. " +
            "The diagrams show your fingers how, the arrows your strumming hand.",
            "Next"),
        new(panel, "Take your time",
            "Slow the song down, and jump back to repeat a hard part.", "Let's play"));
}
