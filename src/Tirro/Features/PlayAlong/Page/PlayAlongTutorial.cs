using Tirro.Shell;

namespace Tirro.PlayAlong;

/// What the page explains before the learner's first song.
internal static class PlayAlongTutorial
{
    /// The key by which the remote configuration knows it.
    public const string Key = "karaoke";

    public static PopupTutorials Build(RectNode chords, RectNode rows, RectNode panel, Action done)
    {
        PopupTutorials? tutorial = null;
        return tutorial = TutorialScene.Build(
            [], [done],
            new(chords, "Now and next",
                "The large diagram shows where your fingers go now. The small one shows the chord that comes.",
                "Next", Next),
            new(rows, "Follow the blue",
                "Change to a chord when the blue reaches it. The words light up as they are sung.", "Next", Next),
            new(panel, "Take your time",
                "Slow the song down as far as you like, and jump back to repeat a hard part.", "Let's play", Next));

        void Next() => tutorial?.NextStep();
    }
}
