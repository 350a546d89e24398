/*
 * Builds the frame of the streak page once, and refills its slots when the progression, the day or
 * the notification data changes. A refresh first computes the played days and the list of months,
 * which the other methods share, and then redraws the streak, the calendar and the settings. The
 * month buttons move an index through that list, in which 0 is the newest month. The long history
 * adds the older months below the newest one until the next redraw clears them.
 */
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>The content of the streak page: the number of weeks in a row, a calendar, and links to the daily goal and
/// the reminders.</summary>
internal sealed class StreakPageViewContent : StreakPageLink.Content
{
    private readonly SceneObject _streak = BuildSlot("Streak");
    private readonly SceneObject _calendars = BuildSlot("Months");
    private readonly SceneObject _settings = BuildSlot("Settings");
    private readonly TextLabel _month =
        Parts.Label("", "Title 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly SceneObject _earlierButton;
    private readonly SceneObject _laterButton;
    private readonly SceneObject _allMonthsButton;
    private readonly SceneObject _playButton = BuildPlayButton().With(new DisableOnLandscape());

    /// <summary>The button beside the title of a wide page, which is often too low for the one below the
    /// cards.</summary>
    private readonly SceneObject _titlePlayButton = BuildPlayButton(new()
    {
        Anchor = Vector2.One, Pivot = Vector2.One, Position = new(-60, -8), SizeDelta = new(176, Buttons.CardHeight),
    }).With(new DisableOnPortrait());

    /// <summary>
    /// Replaced as a whole by each refresh, and handed to the streak display and to each calendar.
    /// </summary>
    private HashSet<DateTime> _playedDays = [];

    /// <summary>The months that can be shown, newest first.</summary>
    private IReadOnlyList<DateTime> _months = [];

    /// <summary>The index of the month that is shown, in <see cref="_months"/>.</summary>
    private int _currentMonthIndex;

    public StreakPageViewContent()
    {
        // The buttons are made here since a field initialiser can't refer to instance methods.
        // "Earlier" calls NextMonth because the list runs from new to old, so an earlier month has
        // a higher index.
        _earlierButton = BuildMonthButton("Earlier month", "back", NextMonth, Anchored.Left(-4, 40, 40));
        _laterButton = BuildMonthButton("Later month", "forward", PreviousMonth, Anchored.Right(-4, 40, 40));
        _allMonthsButton = Buttons.Tertiary(
            "Show all months", ShowLongHistory, Anchored.Middle(200, Buttons.CardHeight));
    }

    /// <summary>
    /// Midnight of the local day, read from the clock at each use, so that it can be compared with
    /// whole days.
    /// </summary>
    private static DateTime Today => Stage.Running.Clock.LocalNow.Date;

    /// <summary>Returns the months from the first day to today, newest first.</summary>
    public static IEnumerable<DateTime> GetMonthsSince(DateTime first, DateTime today)
    {
        // A month is returned as long as the next one begins after the first day. From 20 January
        // to 5 March, this gives 1 March, 1 February and 1 January. December is left out, since 1
        // January isn't after 20 January. If the first day lies beyond the current month, nothing
        // is returned.
        for (DateTime month = new(today.Year, today.Month, 1); month.AddMonths(1) > first; month = month.AddMonths(-1))
            yield return month;
    }

    public SceneObject Build() => new("Content")
    {
        RectNode.Fill(), this, PageFrame.Background(), PageFrame.TitleBar("Streak", RouterSingleton.GoBack).With(
            Buttons.Icon("info", Explain, Anchored.Right(8, Buttons.IconSize, Buttons.IconSize), "text-primary"),
            _titlePlayButton),
        PageFrame.Column(PageFrame.TitleHeight, 32, 16, _streak, BuildCalendar(), _settings, _playButton),
    };

    /// <summary>Shows the month before the current one: the newest month is the first of the list.</summary>
    public void NextMonth()
    {
        // The check keeps the index within the list, and does nothing while the list is still
        // empty.
        if (_currentMonthIndex + 1 < _months.Count)
            ShowCalendarNode(_currentMonthIndex + 1);
    }

    /// <summary>Shows the month after the current one.</summary>
    public void PreviousMonth()
    {
        if (_currentMonthIndex > 0)
            ShowCalendarNode(_currentMonthIndex - 1);
    }

    /// <summary>
    /// Needs at least one month, since the newest is drawn first, under the title that the card
    /// already has. Each older month then gets its own title above its calendar.
    /// </summary>
    public void ShowLongHistory()
    {
        ShowCalendarNode(0);
        // This must follow ShowCalendarNode, which turns both buttons on again if there is more
        // than one month. The button for a later month is already off at index 0.
        _earlierButton.Active = _allMonthsButton.Active = false;
        foreach (var month in _months.Skip(1))
        {
            _calendars.With(
                Parts.Text(CalendarHandler.GetTitle(month), "Title 1", Anchored.Middle(0, 0), null,
                    HorizontalAlignment.Center)
                    .With(new LayoutElement { Preferred = new(-1, 32) }),
                CalendarHandler.GenerateCalendar(month, _playedDays, Today));
        }
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        // The day is only a signal here: the callback ignores it and reads the date from the
        // clock. Without it, the calendar and the streak would still show yesterday's state after
        // midnight.
        SubscribeUntilDisable(
            Progression.ProgressionData.Zip(DayChangeMonitor.Today), now => RefreshCalendarsFromData(now.Item1));
        // The new data is ignored here, since ShowSettings reads the current values itself.
        SubscribeUntilDisable(CoreModelLocator.CoreModel.CursorNotificationData(), _ => ShowSettings());
    }

    private static SceneObject BuildPlayButton(RectNode? rect = null) =>
        Buttons.Primary("Keep it going", static () => RouterSingleton.PushUrl("home/"), rect, "play");

    /// <summary>
    /// A slot stays in the page while its children are destroyed and built again, so a redraw
    /// doesn't change the order of the column.
    /// </summary>
    private static SceneObject BuildSlot(string name) =>
        new(name) { new VerticalGroup { ForceExpand = (true, false) } };

    private static SceneObject BuildMonthButton(string name, string icon, Action clicked, RectNode rect)
    {
        var button = Buttons.Round(icon, clicked, rect, "text-secondary", "surface-sunken");
        button.Name = name;
        return button;
    }

    /// <summary>
    /// The title and the buttons stay the same objects; a change of month only replaces what is in
    /// the slot below them.
    /// </summary>
    private SceneObject BuildCalendar() => Cards.Column("Calendar", 4,
        new SceneObject("Month")
        {
            new LayoutElement { Preferred = new(-1, 40) }, new SceneObject("Name") { RectNode.Fill(), _month },
            _earlierButton, _laterButton,
        },
        _calendars, _allMonthsButton);

    private void RefreshCalendarsFromData(ProgressionData progression)
    {
        _playedDays = [.. Value.completionData];
        // Today is added so that Min has a value even if no day was played, and so that the list
        // has at least the current month. A new learner gets exactly one month, which turns off
        // the buttons for other months. The played days must be set before this line.
        _months = [.. GetMonthsSince(_playedDays.Append(Today).Min(), Today)];
        SetStreakPanelState(progression.ProgressionEvents);
        // Each refresh goes back to the newest month, since the old index may mean another month
        // in the new list.
        ShowCalendarNode(0);
        ShowSettings();
    }

    /// <summary>
    /// The week count comes from the events, while the display also gets the played days. The two
    /// play buttons are kept and only change their text, so both must be set here. With 0 weeks
    /// they say "Let's play".
    /// </summary>
    private void SetStreakPanelState(IAssocable<string, ProgressionEvent> events)
    {
        _streak.DestroyChildren();
        var weeks = Progression.GetConsecutiveWeeks(events);
        foreach (var button in new[] { _playButton, _titlePlayButton })
            button.GetOrAdd<SimpleButton>().Text = weeks > 0 ? "Keep it going" : "Let's play";
        _streak.Add(StreakDisplay.Build(weeks, _playedDays, Today));
    }

    /// <summary>
    /// The index must lie within the list. With three months, index 0 allows only earlier ones,
    /// index 1 both directions, and index 2 only later ones. Clearing the slot also removes a long
    /// history, and its button returns if there is more than one month.
    /// </summary>
    private void ShowCalendarNode(int monthIndex)
    {
        _currentMonthIndex = monthIndex;
        _month.Text = CalendarHandler.GetTitle(_months[monthIndex]);
        _earlierButton.Active = monthIndex + 1 < _months.Count;
        _laterButton.Active = monthIndex > 0;
        _allMonthsButton.Active = _months.Count > 1;
        _calendars.DestroyChildren();
        _calendars.Add(CalendarHandler.GenerateCalendar(_months[monthIndex], _playedDays, Today));
    }

    /// <summary>
    /// Takes the goal, the events and the reminders from the models instead of parameters, because
    /// both subscriptions lead here, and each brings only a part of them. A goal of 1 reads "1
    /// activity a day", any other number "activities".
    /// </summary>
    private void ShowSettings()
    {
        var progression = Progression.ProgressionData.Value;
        var goal = progression.SelectedTasksPerDay;
        var done = Progression.GetProgressionEventsForToday(progression.ProgressionEvents);
        var reminders = CoreModelLocator.CoreModel.Value.NotificationData;
        _settings.DestroyChildren();
        _settings.Add(Rows.Card("Settings",
            Rows.LinkWithTile("check", "blue/50", "blue/700", "Daily goal",
                $"{goal} {(goal == 1 ? "activity" : "activities")} a day · {done} done",
                StreakPageView.EnterDailyGoals),
            Rows.LinkWithTile("bell", "coral/50", "coral/600", "Practice reminders",
                ReminderDescription.Describe(reminders.ReminderDays, reminders.ReminderTime),
                StreakPageView.EnterReminders)));
    }

    private static void Explain() => ModalPopup.ShowOnPage(PopupFrame.Medal("flame"), "Weeks in a row",
        "A week counts as soon as you have played in it. Weeks begin on Sunday.", "Good");
}
