/*
 * Queues a popup for a reached goal and registers it as a pending celebration under today's date,
 * so that one left over can be found later. OpenPopup gives the queue the popup and a check of the
 * day, while RemovePending clears this kind of celebration and looks for today among the removed
 * days.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>The popup that celebrates that the daily goal is reached.</summary>
internal static class DailyGoalPopup
{
    private const string CelebrationKind = "goal";

    private static string Today => ActivityUrl.FormatDay(Stage.Running.Clock.LocalNow.DateTime);

    public static void OpenPopup(int goal, bool isFirst)
    {
        // Captured once, so that the check compares the day of the request with the day on which
        // it runs: a popup requested at 23:59 fails it after midnight.
        var day = Today;
        NoticeQueue.ShowPopup(
            PendingCelebrations.Add(CelebrationKind, day, () => Build(goal, isFirst)), () => day == Today);
    }

    /// <summary>Removes today's pending celebration. Returns whether there was one, which means that the program ended
    /// before it was shown.</summary>
    public static bool RemovePending() => PendingCelebrations.RemoveAll(CelebrationKind).Contains(Today);

    private static SceneObject Build(int goal, bool isFirst)
    {
        // Created before the frame because the button's callback needs it, then attached to that
        // same frame.
        Dismissible dismissible = new();
        return PopupFrame.Build(
            "Daily goal", PopupFrame.WithWhiteBorder(GoalTargetPicture.Build(Anchored.Middle(128, 128), goal)),
            PopupFrame.TitleAndText(isFirst ? "Your first daily goal!" : "Daily goal complete!", goal switch
            {
                1 => "You did what you wanted to do today.",
                2 => "That's two things for today.",
                _ => $"You did all {goal} things that you wanted to do today.",
            }),
            PopupFrame.AnswerButtons(["Good"], _ => dismissible.Dismiss("ok"))).With(dismissible)
            .With(CompletionPopupStars.BuildBesideMedal(),
                ConfettiParticleHandler.BuildAroundCard(new(ConfettiColor.Mixed)));
    }
}
