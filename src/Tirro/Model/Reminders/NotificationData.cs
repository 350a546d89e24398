using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>When the learner wants to be reminded to practise. Days and hour are stored with their profile, so that the
/// next learner at this computer has none.</summary>
[GenerateCursors]
public sealed record NotificationData
{
    /// <summary>Reserved for whether the learner was asked for permission. Always false.</summary>
    [Persist(Device, "tirro.model.notifications/notification_permission_asked")]
    public bool NotificationPermissionAsked { get; init; }

    /// <summary>The ids of the notifications that were marked as sent.</summary>
    [Persist(Device, "tirro.model.notifications/notifications_scheduled")]
    public IEnumerable<string> NotificationsScheduled { get; init; } = [];

    /// <summary>For each weekday from Sunday on, whether the learner is reminded. Null until they have
    /// chosen.</summary>
    [Persist(UserProfile, "tirro.model.notifications/reminder_days")]
    public List<bool>? ReminderDays { get; init; }

    /// <summary>The hour of the day at which the learner is reminded.</summary>
    [Persist(UserProfile, "tirro.model.notifications/reminder_time")]
    public int ReminderTime { get; init; }

    public NotificationData MarkNotificationSent(params IEnumerable<string> notificationIds) =>
        this with { NotificationsScheduled = [.. NotificationsScheduled, .. notificationIds] };
}
