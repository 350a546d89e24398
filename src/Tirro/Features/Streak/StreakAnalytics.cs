using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.Streak;

/// <summary>Reports a recorded activity: its URL, and what kind of activity it is.</summary>
internal sealed class StreakUserProgressionEvent : ITypedEvent
{
    public string? Route;
    public string? Subtype;
}

/// <summary>Reports that the streak has grown to this many weeks.</summary>
internal sealed class StreakEvent : ITypedEvent
{
    public int Value;
}

/// <summary>Reports the reminder days that the learner has chosen, from Sunday to Saturday, and the hour.</summary>
internal sealed class PracticeRemindersEvent : ITypedEvent
{
    public string? Value;
    public int Time;
}

/// <summary>Reports the daily goal that the learner has chosen.</summary>
internal sealed class DailyGoalsSetEvent : ITypedEvent
{
    public int Value;
}

/// <summary>Reports progress towards the daily goal: the goal as the value, and the number of completed
/// activities.</summary>
internal sealed class DailyGoalsProgressedEvent : ITypedEvent
{
    public int Value;
    public int CompleteCount;
}

/// <summary>Reports that the learner has reached the daily goal, which is the value.</summary>
internal sealed class DailyGoalsCompletedEvent : ITypedEvent
{
    public int Value;
}

internal static class StreakAnalytics
{
    private const int DaysInWeek = 7;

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
            Value = string.Join(", ", (reminders.ReminderDays ?? []).Take(DaysInWeek)), Time = reminders.ReminderTime,
        });
    }
}
