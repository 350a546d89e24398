using Tirro.Model;
using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>Tells in the settings on which days the learner is called, and leads to where they choose.</summary>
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
            stored => _days.Text = ReminderWords.Days(stored.ReminderDays));
    }
}
