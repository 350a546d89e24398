/*
 * Defines the tutorial as two steps, first the category cards and then the overall level, together
 * with the functions that read and set the learner's flag for having been shown it.
 */
using Tirro.Shell;

namespace Tirro.Levels;

/// <summary>The profile's tutorial about levels and stars.</summary>
internal static class ProfileTutorial
{
    public static PageTutorial Build(RectNode level, RectNode categories) => new(
        "profile", static data => data.ProfileTutorialShown, static data => data with { ProfileTutorialShown = true },
        new(categories, "Four ways to grow",
            "Lessons, chords, strumming and songs move these on. For each new level a level star waits on its card. " +
            "Tap the star.",
            "Next"),
        new(level, "Level stars add up", "They all count here, towards your Ukelevel.", "Got it"));
}
