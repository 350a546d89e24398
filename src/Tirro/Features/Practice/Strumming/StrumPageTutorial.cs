using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>Explains how to read and play a pattern when the learner first opens one.</summary>
internal static class StrumPageTutorial
{
    public static PageTutorial Build(StrumPageScreen screen) => new(
        "strum", static data => data.StrummingTutorialShown, static data => data with { StrummingTutorialShown = true },
        new(screen.Pattern.Rect, "Read it like a row of steps",
            "An arrow is a stroke, a large one is louder. At a dot, your hand swings past the strings. Count aloud, "
            + "it helps.", "Next"),
        new(screen.Panel.Rect, "Find your tempo",
            "Slow is good. While you strum, you choose here how fast it goes, and what plays along.", "Let's strum"));
}
