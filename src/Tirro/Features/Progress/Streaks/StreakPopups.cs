/*
 * Builds the popups for a continued streak, a completed daily goal and a learner's return. Each
 * gets its frame, medal, text and single answer from Build, and Celebrated adds stars and confetti
 * where something was achieved.
 */
using Tirro.UI;

namespace Tirro.Learning;

/// Popups about weeks in a row and the goal of the day.
internal static class StreakPopups
{
    private const string Gradient = "streak gradient";

    public static SceneObject Continued(int weeks) =>
        Celebrated(Build("Streak", "flame", $"You're on a {weeks}-week streak!", "One more week with your ukulele.",
            "Keep it going"));

    public static SceneObject WelcomeBack() =>
        Build("Welcome back", "ukulele", "Good to see you", "Where were we? Your songs have waited.", "Let's play");

    /// <summary>
    /// One task gets a sentence without a number; 3 gives "You did all 3 things that you wanted to
    /// do today."
    /// </summary>
    public static SceneObject Goal(int tasks, bool isFirst) => Celebrated(Build("Daily goal", "check",
        isFirst ? "Your first daily goal!" : "Daily goal complete!",
        tasks == 1 ? "You did what you wanted to do today." : $"You did all {tasks} things that you wanted to do today.",
        "Good"));

    private static SceneObject Celebrated(SceneObject popup) =>
        popup.With(CompletionPopupStars.BesideMedal(), Confetti.Build(ConfettiColor.Mixed));

    private static SceneObject Build(string name, string icon, string title, string words, string answer)
    {
        // The answer dismisses this very component, so it has to be added to the same popup for
        // the tap to end it.
        Dismissible end = new();
        return PopupFrame.Build(name, PopupFrame.Medal(icon, Gradient), PopupFrame.Words(title, words),
            PopupFrame.Answers([answer], _ => end.Dismiss("ok"))).With(end);
    }
}
