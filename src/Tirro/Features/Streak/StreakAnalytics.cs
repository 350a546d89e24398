using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.Learning;

internal sealed class StreakUserProgressionEvent : ITypedEvent
{
    public string? Route;
    public string? Subtype;
}

/// <summary>The streak has grown to this many weeks.</summary>
internal sealed class StreakEvent : ITypedEvent
{
    public int Value;
}

internal sealed class PracticeRemindersEvent : ITypedEvent
{
    public string? Value;
    public int Time;
}

/// <summary>The learner has chosen this daily goal.</summary>
internal sealed class DailyGoalsSetEvent : ITypedEvent
{
    public int Value;
}

/// <summary>The learner has done some of the activities of the daily goal, which is the value.</summary>
internal sealed class DailyGoalsProgressedEvent : ITypedEvent
{
    public int Value;
    public int CompleteCount;
}

/// <summary>The learner has reached the daily goal, which is the value.</summary>
internal sealed class DailyGoalsCompletedEvent : ITypedEvent
{
    public int Value;
}

internal static class StreakAnalytics
{
    private const int Week = 7;

    public static void Subscribe(StreakManager streaks)
    {
        streaks.OnProgressionEventLogged.AddListener(OnStreakUserProgression);
        streaks.OnStreakProgressed.AddListener(OnStreakProgressed);
        streaks.OnDailyGoalProgressed.AddListener(OnDailyGoalProgressed);
        streaks.OnDailyGoalCompleted.AddListener(OnDailyGoalCompleted);
    }

    public static void OnStreakUserProgression(string route, string subtype) =>
        Analytics.Track(new StreakUserProgressionEvent { Route = route, Subtype = subtype });

    public static void OnStreakProgressed(int weeks) => Analytics.Track(new StreakEvent { Value = weeks });

    public static void OnDailyGoalProgressed(int done, int goal) =>
        Analytics.Track(new DailyGoalsProgressedEvent { Value = goal, CompleteCount = done });

    public static void OnDailyGoalCompleted(int goal) => Analytics.Track(new DailyGoalsCompletedEvent { Value = goal });

    public static void OnDailyGoalSet(int goal) => Analytics.Track(new DailyGoalsSetEvent { Value = goal });

    /// <summary>Reports the reminder days, from Sunday to Saturday, and the hour.</summary>
    public static void OnSetPracticeReminders()
    {
        var reminders = CoreModelLocator.CoreModel.Value.NotificationData;
        Analytics.Track(new PracticeRemindersEvent
        {
            Value = string.Join(", ", (reminders.ReminderDays ?? []).Take(Week)), Time = reminders.ReminderTime,
        });
    }
}
