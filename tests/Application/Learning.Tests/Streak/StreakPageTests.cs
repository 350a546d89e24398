/*
 * Checks the streak page with its calendar, goal and reminders, and the popups that celebrate a
 * streak or welcome a learner back. Most tests open a page, change the progress through
 * Progression or by clicks, step some frames so that the program reacts, and then look for texts
 * on the stage. To show that a popup stays away, they step many frames before looking. Dates are
 * taken from the stage's clock or set on the host, so results don't depend on the day of the test.
 */
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Streak;

namespace Learning.Tests;

public sealed class StreakPageTests : ApplicationTest
{
    /// <summary>
    /// Weeks run from Sunday to Saturday. March 2024 needs six of them, from 25 February to 6
    /// April. February 2026 fills exactly four, and a fifth is shown all the same.
    /// </summary>
    [Theory]
    // Starts on a Friday and ends on a Sunday.
    [InlineData("2024-03-01", "2024-02-25", 42)]
    [InlineData("2024-05-01", "2024-04-28", 35)]
    // Exactly four weeks.
    [InlineData("2026-02-01", "2026-02-01", 35)]
    [InlineData("2025-01-01", "2024-12-29", 35)]
    public void TheCalendarShowsWholeWeeks(string month, string first, int days)
    {
        var shown = CalendarHandler.GetCurrentMonthCalendarDaysWithOverflow(DateTime.Parse(month)).ToArray();
        Assert.Equal((DateTime.Parse(first), days), (shown[0], shown.Length));
        // The last day of the month, found as the day before the first of the next one, must not
        // be cut off.
        Assert.Contains(DateTime.Parse(month).AddMonths(1).AddDays(-1), shown);
    }

    [Fact]
    public void TheCalendarGoesBackToTheFirstActivity()
    {
        Open("streak/");
        var now = Stage.Running.Clock.UtcNow.UtcDateTime;
        Progression.Progress(new() { id = "play/", streakItem = true, Timestamp = now });
        // Two months back is March 2030, so the calendar can be turned back exactly twice before
        // the button disappears.
        Progression.Progress(new() { id = "play/", streakItem = true, Timestamp = now.AddMonths(-2) });
        Host.Step(10);
        Host.Click("Earlier month");
        Host.Step(10);
        Host.Click("Earlier month");
        Host.Step(10);
        Assert.NotNull(Host.Find("March 2030"));
        Assert.False(Host.Find("Streak page").GetAllBelow<Button>()
            .Exists(static b => b.Object.Name == "Earlier month"));
    }

    [Fact]
    public void ActivitiesInTheFutureDoNotCountForThisWeek()
    {
        Open("streak/");
        var now = Stage.Running.Clock.UtcNow.UtcDateTime;
        // Seven days ago lies in the week before on any weekday, and 400 days ahead lies far
        // outside this one. This week is left without a song, and the label has to say so.
        foreach (var days in new[] { -7, 400 })
            Progression.Progress(new() { id = "play/", streakItem = true, Timestamp = now.AddDays(days) });
        Host.Step(10);
        Assert.Contains(
            Host.Find("Weeks").GetAllBelow<TextLabel>(), static label => label.Text.StartsWith("One song this week"));
    }

    [Fact]
    public void NumbersTheWeeksAroundNewYear()
    {
        // A Sunday, and so the first day of a week. The week of 27 December holds New Year's Day
        // and counts as 1, the one before it is 52, and the one that starts today is 2.
        Host.Time.Start = new(2027, 1, 3, 10, 0, 0, TimeSpan.Zero);
        Open("home/");
        StreakPopup.OpenPopup(3);
        Assert.Equal(
            ["52", "1", "2"], Host.WaitFor("Weeks").GetAllBelow<TextLabel>().Select(static label => label.Text));
    }

    [Fact]
    public void CelebratesANewWeekOnceTheDailyGoalIsReached()
    {
        Open("home/");
        // Progress made before these rules are loaded could not be judged by them.
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null);
        Host.Step(60);
        Progression.Complete("tune/");
        Host.Step(60);
        // One task doesn't reach the daily goal yet. The chord practice that follows does.
        Assert.Null(Host.Stage.Scenes.Find("See my streak"));
        Progression.Complete("practice/chord/m1");
        // Other popups may come before the one about the streak, so each is closed in turn. The
        // limit makes the test fail with a message instead of looping for ever.
        for (var popup = 0; Host.Stage.Scenes.Find("See my streak") is null; popup++)
        {
            Assert.True(popup < 4, "No popup told of the streak.");
            Host.PressKey(Key.Escape);
            Host.Step(60);
        }

        Host.Click("See my streak");
        Host.Step(60);
        Assert.Equal("streak/", RouterSingleton.CurrentUrl);
        Assert.NotNull(Host.Find("week in a row"));
    }

    [Fact]
    public void WelcomesALearnerBackOnceADay()
    {
        Open("home/");
        Practise(daysAgo: 35);
        Host.WaitFor("Let's play");
        Host.PressKey(Key.Escape);
        Host.Step(60);
        // An even older activity changes the progress again but leaves the last activity at 35
        // days ago, so the reason for a welcome still holds.
        Practise(daysAgo: 36);
        // Each page shows a single popup.
        RouterSingleton.PushUrl("practicepage/");
        Host.Step(60);
        // A new page could show a popup again, so its absence is due to the daily limit and not to
        // the one for pages.
        Assert.Null(Host.Stage.Scenes.Find("Let's play"));

        void Practise(int daysAgo)
        {
            var time = Stage.Running.Clock.UtcNow.UtcDateTime.AddDays(-daysAgo);
            Progression.Progress(new() { id = "play/", streakItem = true, Timestamp = time });
            Host.Step(60);
        }
    }

    [Fact]
    public void DoesNotCelebrateAStreakFromAnotherDevice()
    {
        Open("home/");
        ProgressionSubtype[] done =
            [ProgressionSubtype.SongPlay, ProgressionSubtype.SongPlay, ProgressionSubtype.DayComplete];
        // Writes the events straight into the model, as a merge with another device would, instead
        // of going through Progression.Complete, which stands for something done here.
        Progression.ProgressionData.CursorProgressionEvents().Swap(events => done.Index().Aggregate(
            events, static (all, entry) => all.Assoc($"{entry.Index}", new()
            {
                progressionSubtype = entry.Item, streakItem = entry.Item == ProgressionSubtype.SongPlay,
                Timestamp = Stage.Running.Clock.UtcNow.UtcDateTime,
            })));
        Host.Step(60);
        // The streak does exist, so the missing popup isn't explained by a streak of zero.
        Assert.Equal(1, Progression.GetConsecutiveWeeks(Progression.ProgressionData.Value.ProgressionEvents));
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    /// <summary>
    /// Pairs each call that celebrates with a text on the popup it opens.
    /// </summary>
    public static TheoryData<Action, string> Popups => new()
    {
        { StreakManager.OnStreakContinuedPrefab, "See my streak" }, { StreakManager.OnWelcomeBackPrefab, "Let's play" },
        { StreakManager.OnDailyGoalStarted, "Good" }, { StreakManager.OnDailyGoalContinued, "Good" },
    };

    /// <summary>
    /// Delegates can't be serialized by xUnit, so the cases are listed only when the test runs.
    /// </summary>
    [Theory, MemberData(nameof(Popups), DisableDiscoveryEnumeration = true)]
    public void StreakPopupsAreShownUnlessStreaksAreHidden(Action celebrate, string answer)
    {
        Open("home/");
        HideStreaksExperiment.Instance!.StreaksEnabled = false;
        celebrate();
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find(answer));
        // The same call now has to open the popup, which proves that it stayed away before because
        // of the switch.
        HideStreaksExperiment.Instance.StreaksEnabled = true;
        celebrate();
        Host.WaitFor(answer);
    }

    [Theory]
    [InlineData(412, 892)]
    [InlineData(892, 412)]
    [InlineData(1366, 768)]
    [InlineData(500, 620)]
    public void TheSaveButtonIsVisibleInEveryWindowSize(int width, int height)
    {
        Open("streak/goal/");
        Host.Resize(width, height);
        Host.Step(60);
        // All four corners are checked, since a button can be partly cut off while its centre is
        // still visible.
        Assert.All(Host.Find("Save").Rect.WorldCorners(), corner =>
        {
            Assert.InRange(corner.X, 0, width);
            Assert.InRange(corner.Y, 0, height);
        });
    }

    [Fact]
    public void TheSaveButtonStaysNearTheGoalsInALargeWindow()
    {
        Open("streak/goal/");
        // The window grows and then shrinks in one session, so a position kept from an earlier
        // size would be noticed.
        foreach (var height in new[] { 1080, 1400, 900 })
        {
            Host.Resize(1920, height);
            Host.Step(60);
            // Y grows upwards. Corner 0 is at the bottom of the last goal and corner 1 at the top
            // of the button, so the difference is the gap between them.
            var goalBottom = Host.Find("On fire").Rect.WorldCorners()[0].Y;
            Assert.InRange(goalBottom - Host.Find("Save").Rect.WorldCorners()[1].Y, 40, 120);
        }
    }

    [Fact]
    public void AGoalTakesEffectOnceItIsSaved()
    {
        Open("streak/goal/");
        Host.Click("Keen");
        Host.Step();
        // Leaves without saving. The choice has to be forgotten, so saving on the reopened page
        // stores 2, the goal that was in force.
        RouterSingleton.GoBack();
        Host.Step(60);
        RouterSingleton.PushUrl("streak/goal/");
        Host.Step(60);
        Host.Click("Save");
        Assert.Equal(2, Progression.ProgressionData.Value.SelectedTasksPerDay);
        Host.Click("On fire");
        Host.Click("Save");
        Host.Step();
        Assert.Equal(4, Progression.ProgressionData.Value.SelectedTasksPerDay);
        // Another device changes the goal meanwhile.
        Progression.ProgressionData.CursorSelectedTasksPerDay().Reset(1);
        Host.Step(2);
        // The page has to take over the new goal of 1. If it held on to 4, it would report an
        // unsaved change, and the next click on Save would write 4 back.
        Assert.Null(Host.Stage.Scenes.Find("Not saved"));
        Host.Click("Save");
        Host.Step();
        Assert.Equal(1, Progression.ProgressionData.Value.SelectedTasksPerDay);
    }

    [Fact]
    public void SavesRemindersForTheChosenDays()
    {
        // Starts at the settings, so that going back later returns to the row whose summary is
        // checked.
        Open("settings/");
        Host.Click("Practice reminders");
        Host.WaitFor("Mon");
        Host.Step(30);
        Host.Click("Mon");
        Host.Click("Thu");
        Host.Click("Midday");
        Host.Click("Save");
        Host.Step();
        var stored = CoreModelLocator.CoreModel.Value.NotificationData;
        Assert.Equal(12, stored.ReminderTime);
        // Days are counted from Sunday as 0, which makes Monday 1 and Thursday 4.
        Assert.Equal([1, 4], Enumerable.Range(0, 7).Where(day => stored.ReminderDays?[day] == true));
        Assert.Equal("Mon and Thu at 12:00", ReminderDescription.Describe(stored.ReminderDays, stored.ReminderTime));
        RouterSingleton.GoBack();
        Host.Step(30);
        Assert.Contains(
            Host.Find("Practice reminders").GetAllBelow<TextLabel>(), static label => label.Text == "Mon, Thu");
        Host.Step(5);
        // Single also fails if saving once was recorded twice.
        var parameters = Wait(Cloud.Recorder.ReadAsync(20))
            .Single(static record => record.Name == "practice_reminders").Parameters;
        Assert.Equal(("False, True, False, False, True, False, False", 12), (parameters["value"].AsText, parameters["time"].AsInt));
    }
}
