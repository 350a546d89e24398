using Tirro.Shell;

namespace Tirro.Rewards;

/// <summary>The ways to the learner's weeks in a row, and to the goals and reminders that keep them going.</summary>
internal static class StreakPageView
{
    private const string Address = "streak/";

    public static PageEntry Entry { get; } =
        new(Address.TrimEnd('/'), "Streak", static () => new StreakPageViewContent().Build());

    public static void EnterStreaks() => RouterSingleton.PushUrl(Address);

    public static void EnterDailyGoals() => RouterSingleton.PushUrl(DailyGoalsHandler.Address);

    public static void EnterReminders() => RouterSingleton.PushUrl(StreakNotifications.Address);
}
