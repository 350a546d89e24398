/*
 * Lets the learner pick reminder days and one of four hours, and holds the choice in the toggles
 * until Save writes it to the stored NotificationData. The constructor makes the toggles and the
 * save bar, and Build places them in the page. While the page is enabled, changed stored data goes
 * through ShowStored to the toggles, and a changed toggle leads to CheckForUnsavedChanges, which
 * compares the two sides and updates the banner and the warning. Apart from that, a card and two
 * remarks at the end of the column tell whether reminders can arrive.
 */
using System.Globalization;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>The page on which the learner chooses the days and the hour of the reminders.</summary>
internal sealed class StreakNotifications : StreakPageLink.Content
{
    /// <summary>
    /// Points at the 20:00 entry of Times and must follow if the order there changes. It is the
    /// selection until a stored hour is found in the list.
    /// </summary>
    private const int EveningIndex = 3;

    /// <summary>
    /// The position links a card to its hour: Build makes the cards in this order, and the selected
    /// index is looked up here. Hours are on the 24-hour clock.
    /// </summary>
    private static readonly (int Hour, string Name)[] Times =
        [(8, "Morning"), (12, "Midday"), (16, "Afternoon"), (20, "Evening")];

    private readonly Toggle[] _dayToggles;
    private readonly MultiToggle _timeToggle;
    private readonly SaveBar _saveBar;
    private readonly TextLabel _countLabel = Parts.Label("", "Heading 2", "text-primary");
    private readonly TextLabel _scheduleLabel = Parts.Label("", "Title 3", "text-primary");
    private readonly SceneObject _notificationsOffCard;
    private readonly SceneObject _onlyWhileOpenRemark = BuildRemark(
        "Only while open", "They come while Tirro is open.");
    private readonly SceneObject _neverShownRemark = BuildRemark(
        "Never shown", "This computer can't show them yet: it has no program called \"notify-send\".");

    public StreakNotifications()
    {
        _saveBar = new("Your reminders are not saved yet.", ScheduleReminderDays);
        _dayToggles =
            [.. Enumerable.Range(0, 7).Select(_ => new Toggle { Changed = { _ => CheckForUnsavedChanges() } })];
        // The index is set before the handler is added, so setting it can't run
        // CheckForUnsavedChanges while _timeToggle is still null.
        _timeToggle = new() { SelectedIndex = EveningIndex, OnSelected = { _ => CheckForUnsavedChanges() } };
        _notificationsOffCard = BuildNotificationsOffCard();
    }

    /// <summary>
    /// Whether the host is able to show notifications at all. The learner's permission is a
    /// separate question, answered by LocalNotificationManager.
    /// </summary>
    private static bool CanBeShown => Stage.Running.Host.CanNotify;

    private static IMutableObservable<NotificationData> Stored => CoreModelLocator.CoreModel.CursorNotificationData();

    private int GetReminderToggleTime() => Times[_timeToggle.SelectedIndex].Hour;

    /// <summary>
    /// Gives seven values from Sunday to Saturday, the order in which the toggles were made and in
    /// which the days are stored.
    /// </summary>
    private List<bool> GetReminderToggleDays() => [.. _dayToggles.Select(static day => day.IsOn)];

    public SceneObject Build() => new("Content")
    {
        RectNode.Fill(), this, PageFrame.Background(), PageFrame.TitleBar("Practice reminders", RouterSingleton.GoBack),
        _saveBar.BuildColumn(12,
            Cards.Banner("Chosen", 150, "bell", 88, 22).With(new SceneObject("Words")
            {
                Anchored.Inside(20, 0, 124, 0),
                new VerticalGroup { Alignment = new(0, 0.5f), Spacing = 6, ForceExpand = (true, false) },
                new SceneObject("Count") { _countLabel }, new SceneObject("When") { _scheduleLabel },
            }),
            Sections.Spacer(), Sections.Title("Days"),
            new SceneObject("Days") { new HorizontalGroup { Spacing = 6, ForceExpand = (true, false) } }
                .With(_dayToggles.Select(BuildDay)),
            Sections.Spacer(), Sections.Title("Time"),
            new SceneObject("Times")
            {
                new LayoutElement { Preferred = new(-1, 70), Flexible = new(-1, 0) },
                new HorizontalGroup { Spacing = 12, ForceExpand = (true, true) }, _timeToggle,
            }.With(Times.Select(static time => BuildTime(time.Hour, time.Name))),
            Sections.Spacer(), _notificationsOffCard, _onlyWhileOpenRemark, _neverShownRemark),
        _saveBar.Object,
    };

    protected override void EnableStep()
    {
        base.EnableStep();
        SetNotPermButton();
        SubscribeUntilDisable(Stored, ShowStored);
        SubscribeUntilDisable(
            PracticeReminders.AreShownOnlyWhileOpen,
            isOnlyWhileOpen => _onlyWhileOpenRemark.Active = isOnlyWhileOpen && CanBeShown);
        // The two remarks exclude each other, since the other one also requires CanBeShown.
        _neverShownRemark.Active = !CanBeShown;
    }

    /// <summary>
    /// The permission can change while the learner is elsewhere, for example in the system
    /// settings, so it is read again on return.
    /// </summary>
    protected override void OnEnterForeground() => SetNotPermButton();

    private static SceneObject BuildRemark(string name, string text) => new(name, active: false)
    {
        new VerticalGroup { ForceExpand = (true, false) }, new SceneObject("Words") { Parts.Label(text, "Body 2") },
    };

    private static SceneObject BuildDay(Toggle toggle, int day)
    {
        const float size = 48;
        // Index 0 is Sunday in .NET's day names, which gives the toggles their Sunday-first order.
        var name = CultureInfo.InvariantCulture.DateTimeFormat.AbbreviatedDayNames[day];
        // The mark has its own copy of the name in white, because its disc fills the same area as
        // the dark name.
        toggle.Mark = new SceneObject("On", active: false)
        {
            RectNode.Fill(), new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/700") },
            Name("white/default"),
        };
        return new(name)
        {
            new LayoutElement { Preferred = new(size) }, toggle, new FocusRing(), new HoverShade(),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Border = 1.5f, BorderColour = Theme.Colour("border-default"),
            },
            Name("text-primary"), toggle.Mark,
        };

        SceneObject Name(string colour) => Parts.Text(
            name, "Button 2", RectNode.Fill(), colour, HorizontalAlignment.Center, VerticalAlignment.Middle);
    }

    private static SceneObject BuildTime(int hour, string name)
    {
        SceneObject mark = new("Chosen", active: false) { RectNode.Fill(), Selection.Background(16) };
        return Selection.Card(name, 16, new Toggle { Mark = mark }).With(
            mark,
            Parts.Text($"{hour}:00", "Title 1", Anchored.Top(24, 14), null, HorizontalAlignment.Center),
            Parts.Text(name, "Caption 1", Anchored.Top(20, 40), null, HorizontalAlignment.Center));
    }

    private SceneObject BuildNotificationsOffCard() => new("Notifications are off", active: false)
    {
        new LayoutElement { Preferred = new(-1, 128) },
        new RoundedImage { Radius = Cards.Radius, Colour = Theme.Colour("yellow/50") },
        new SceneObject("Tile")
        {
            Anchored.TopLeft(16, 16, 40, 40), new RoundedImage { Radius = 12, Colour = Theme.Colour("yellow/100") },
            Parts.Icon("bell", Anchored.Middle(22, 22), "yellow/700"),
        },
        Parts.Text("Notifications are off", "Title 2", Anchored.TopLeft(72, 14, 280, 22)),
        Parts.Text("Allow them, or we can't reach you.", "Body 2", Anchored.TopLeft(72, 38, 280, 22)),
        Buttons.Secondary("Allow notifications", RequestNotificationPermission, Anchored.TopLeft(72, 70, 176, 42)),
    };

    private void RequestNotificationPermission()
    {
        LocalNotificationManager.CheckAndRequestNotification(skipSettings: false);
        // Uses the permission as it is when the request returns. A later change is picked up by
        // OnEnterForeground or EnableStep.
        SetNotPermButton();
    }

    private void SetNotPermButton() =>
        _notificationsOffCard.Active = !LocalNotificationManager.PushNotificationsGranted();

    /// <summary>
    /// Replaces the choice on the page with the stored one, then compares once, after both days and
    /// hour are set.
    /// </summary>
    private void ShowStored(NotificationData stored)
    {
        UpdateReminderToggles(stored.ReminderDays);
        UpdateReminderTimeToggles(stored.ReminderTime);
        CheckForUnsavedChanges();
    }

    private void UpdateReminderToggles(List<bool>? days)
    {
        // Only the first seven entries are read. A missing list or a short one leaves the
        // remaining days off. Setting without the event avoids a comparison for each half-updated
        // state.
        for (var i = 0; i < _dayToggles.Length; i++)
            _dayToggles[i].SetWithoutEvent(days?.ElementAtOrDefault(i) == true);
    }

    private void UpdateReminderTimeToggles(int hour)
    {
        // An hour that isn't in Times, such as 9, gives -1 and leaves the selection alone. With
        // 20:00 selected and days stored, the page then counts as unsaved.
        if (Array.FindIndex(Times, time => time.Hour == hour) is var index and >= 0)
            _timeToggle.SelectedIndex = index;
    }

    private void CheckForUnsavedChanges()
    {
        var days = GetReminderToggleDays();
        var hour = GetReminderToggleTime();
        var stored = Stored.Value;
        _countLabel.Text = ReminderDescription.DescribeCount(days);
        _scheduleLabel.Text = ReminderDescription.Describe(days, hour);
        // The stored list has 14 entries after a save, so only its first seven are compared. If no
        // list was ever stored, a different hour alone is no change; at least one day must be on.
        _saveBar.IsUnsaved = stored.ReminderDays is { } saved
            ? hour != stored.ReminderTime || !days.SequenceEqual(saved.Take(days.Count))
            : days.Contains(true);
    }

    /// <summary>Saves the choice. The stored list contains the seven days twice, for this week and the next.</summary>
    private void ScheduleReminderDays()
    {
        var days = GetReminderToggleDays();
        var hour = GetReminderToggleTime();
        // With only Monday chosen, entries 1 and 8 are true. The other fields of the stored data
        // are kept, and the list is written even if no day is on, so from then on a changed hour
        // counts as unsaved.
        Stored.Swap(
            data => data with { ReminderDays = [.. days, .. days], ReminderTime = hour },
            SceneData.OnRemindersScheduled.Raise);
        ToastManager.Show(GetConfirmation(days.Contains(true)), Theme.Icon("check"));
    }

    /// <summary>
    /// The order of the checks matters: without days nothing will come, whatever the computer can
    /// do, and a missing permission is mentioned only where allowing it would help.
    /// </summary>
    private static string GetConfirmation(bool hasDays)
    {
        if (!hasDays)
            return "No more reminders.";
        if (!CanBeShown)
            return "Saved, but this computer can't show them yet.";
        return LocalNotificationManager.PushNotificationsGranted() ? "Your reminders are set."
            : "Saved. They come once you allow notifications.";
    }
}
