using Modules.Audio.Tuner;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// What the page explains before the learner's first song.
internal static class PlayAlongTutorial
{
    /// The key by which the remote configuration knows it.
    public const string Key = "karaoke";

    /// What the learner has not been told yet.
    public static void Explain(
        TuningType tuning, IMutableObservable<TirrookeData> data, PopupTutorials tutorial)
    {
        if (!data.Value.BaritoneToastShown && tuning == TuningType.Baritone)
        {
            ToastManager.Show("Chords are shown for your baritone ukulele.");
            data.Swap(static known => known with { BaritoneToastShown = true });
        }

        if (!data.Value.TutorialShown && !tutorial.IsRunning && TutorialOverlays.IsTutorialAllowed(Key))
            tutorial.Activate().LogErrors();
    }

    public static PopupTutorials Build(RectNode rows, RectNode panel, Action done)
    {
        PopupTutorials? tutorial = null;
        return tutorial = TutorialScene.Build(
            [], [done],
            new(rows, "Follow the blue",
                "Change to a chord when the blue reaches it. The diagrams show where your fingers go, now and next.",
                "Next", Next),
            new(panel, "Take your time",
                "Slow the song down as far as you like, and jump back to repeat a hard part.", "Let's play", Next));

        void Next() => tutorial?.NextStep();
    }
}
