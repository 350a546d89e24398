/*
 * Builds the popups for a continued streak, a learner's return and a reached daily goal, and
 * returns them without showing them. The last two share a private method that adds a title, a text
 * and a single answer, which closes the popup.
 */
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Popups about weeks in a row and the goal of the day.</summary>
internal static class StreakPopups
{
    private const string StreakPage = "streak/";

    private static readonly (float X, float Y, float Size)[] StarsBesideFlame =
        [(-128, -30, 26), (126, -22, 20), (-142, -100, 16), (142, -96, 24)];

    public static SceneObject Continued(int weeks) => StreakPopup
        .Build(weeks, new(), static () => RouterSingleton.PushUrl(StreakPage))
        .With(CompletionPopupStars.Build(StarsBesideFlame), ConfettiParticleHandler.Build(new(ConfettiColor.Mixed)));

    public static SceneObject WelcomeBack() =>
        Build("Welcome back", PopupFrame.Medal("ukulele", "streak gradient"), "Good to see you",
            "Where were we? Your songs have waited.", "Let's play");

    /// <summary>
    /// Being the first goal changes only the title. The text depends on the number: 1 and 2 have
    /// their own sentences, and 3 gives "all 3 things".
    /// </summary>
    public static SceneObject Goal(int tasks, bool isFirst) =>
        Build("Daily goal", PopupFrame.Round(GoalTarget.Build(Place.Middle(128, 128), tasks)),
            isFirst ? "Your first daily goal!" : "Daily goal complete!",
            tasks switch
            {
                1 => "You did what you wanted to do today.",
                2 => "You did both things that you wanted to do today.",
                _ => $"You did all {tasks} things that you wanted to do today.",
            },
            "Good").With(CompletionPopupStars.BesideMedal(), ConfettiParticleHandler.Build(new(ConfettiColor.Mixed)));

    private static SceneObject Build(string name, SceneObject picture, string title, string words, string answer)
    {
        // The button and the popup must share this object, or the answer wouldn't close the popup.
        // The index of the answer is ignored, since there is only one.
        Dismissible end = new();
        return PopupFrame.Build(name, picture, PopupFrame.Words(title, words),
            PopupFrame.Answers([answer], _ => end.Dismiss("ok"))).With(end);
    }
}
