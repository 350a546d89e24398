using Tirro.Shell;

namespace Tirro.Streak;

/// <summary>The pages for the streak, the daily goal and the reminders.</summary>
internal static class StreakFeature
{
    public static Feature Entry { get; } =
        new() { Pages = StreakPageView.Pages };
}
