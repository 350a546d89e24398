/*
 * Explains the tuner in three popups, which point at the mode switch, the meter and the pegs in
 * turn. Each button moves the page on to its next step, and the last one advances the page's own
 * tutorial.
 */
using Tirro.Shell;

namespace Tirro.Tune;

/// What the tuner explains at the first visit.
internal static class TunerTutorial
{
    /// The key by which the remote configuration knows it.
    public const string Key = "tune";

    /// <summary>
    /// The page is asked for anew in each callback, so the tutorial can be built before there is a
    /// page; while it is null, the callbacks do nothing.
    /// </summary>
    public static PopupTutorials Build(
        ModeSwitch modes, TunerMeter meter, TunerHead head, Func<TunePageViewContent?> page) =>
        TutorialScene.Build(
            [() => page()?.SetupForTunerTutorial()], [() => page()?.TutorialDone()],
            new(modes.Object.Rect, "Three ways to tune",
                "Auto goes from string to string. Chromatic names any note. By ear plays each string for you.",
                "Next", () => page()?.TutorialStep2()),
            new(meter.Object.Rect, "Pluck, and watch the needle",
                "It shows if your string is too low or too high. Turn the peg until the needle stands in the green.",
                "Next", () => page()?.TutorialStep3()) { Picture = TunerStatusIndicatorTutorial.Build() },
            new(head.PegArea, "One string at a time",
                "The blue peg is the one to turn. A tap on another peg chooses its string.",
                "Start tuning", () => page()?.TunerTutorial?.NextStep()));
}
