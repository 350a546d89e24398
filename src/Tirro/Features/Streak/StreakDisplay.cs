using Tirro.Model;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>Whether the learner has a streak, and whether there was one before.</summary>
internal enum StreakState
{
    NoStreak,
    StreakStarted,
    StreakOngoing,
    StreakLost,
}

/// <summary>Builds the banner with the length of the streak in weeks.</summary>
internal static class StreakDisplay
{
    private const float Height = 176;

    /// <param name="playedDays">The days on which the learner has played.</param>
    public static SceneObject Build(int weeks, IReadOnlySet<DateTime> playedDays, DateTime today)
    {
        var card = Cards.Banner("Weeks", Height, "flame", 104, 30);
        if (weeks == 0)
            ShowInactive(card);
        return card.With(
            Parts.Text($"{weeks}", "Number 1", Anchored.TopLeft(22, 22, 180, 64), "text-primary"),
            Parts.Text(weeks == 1 ? "week in a row" : "weeks in a row", "Heading 3", Anchored.TopLeft(22, 84, 180, 28)),
            Parts.Text(Describe(GetState(weeks, playedDays.Count > 0), playedDays, today), "Caption 1",
                Anchored.TopLeft(22, 118, 200, 40), "text-primary"));
    }

    private static StreakState GetState(int weeks, bool hasPlayed) => weeks switch
    {
        > 1 => StreakState.StreakOngoing,
        1 => StreakState.StreakStarted,
        _ => hasPlayed ? StreakState.StreakLost : StreakState.NoStreak,
    };

    /// <summary>Gives the card pale colours, for a streak of 0 weeks.</summary>
    private static void ShowInactive(SceneObject card)
    {
        if (card.Get<RoundedImage>() is { } background)
        {
            background.Gradient = null;
            background.Colour = Theme.Colour("yellow/100");
        }
        card.Find("Sign")?.GetBelow<Icon>()?.Colour = Theme.Colour("grey/500");
    }

    private static string Describe(StreakState state, IReadOnlySet<DateTime> playedDays, DateTime today) => state switch
    {
        StreakState.NoStreak => "One song, and your first\nweek is in.",
        StreakState.StreakLost => "Good to see you. One song\nbegins a new streak.",
        _ when playedDays.Contains(today) => "This week counts.\nSee you tomorrow!",
        // Compares only this week's days: if the clock was wrong, there can be days in the future.
        _ when playedDays.Any(day => CompletedWeek.SundayOf(day) == CompletedWeek.SundayOf(today)) =>
            "This week counts.\nA song today?",
        _ => "One song this week, and\nit grows by one more.",
    };
}
