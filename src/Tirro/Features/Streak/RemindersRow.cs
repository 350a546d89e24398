using Tirro.Model;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>The row of the settings that shows the reminder days and leads to their page.</summary>
internal sealed class RemindersRow : LifecycleBehaviour
{
    private readonly TextLabel _days = Rows.Value();

    public static SceneObject Build()
    {
        RemindersRow row = new();
        return Rows.Link("calendar", "Practice reminders", StreakPageView.EnterReminders, row._days).With(row);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(
            CoreModelLocator.CoreModel.CursorNotificationData(),
            stored => _days.Text = ReminderDescription.DescribeDays(stored.ReminderDays));
    }
}
