/*
 * Checks when practice reminders come, what the learner is told about them and who sees them. Two
 * ways of reminding are covered: the running program puts notices into Host.Notifications, or the
 * system is given a weekly entry, seen as Host.WeeklyStartText, and the program keeps quiet. The
 * tests drive Host.Time themselves: changing Start makes the clock jump, as after sleep or a
 * correction, while Advance lets time pass. Notices stay in the queue unless a test takes them
 * out, so later counts include earlier ones.
 */
using Tirro.Accounts;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Streak;

namespace Learning.Tests;

public sealed class ReminderTests : ApplicationTest
{
    /// <summary>
    /// A Wednesday, which is index 3 in the lists of days, as these begin with Sunday.
    /// </summary>
    private static readonly DateTimeOffset Six = new(2026, 12, 23, 18, 0, 0, TimeSpan.Zero);

    /// <summary>Opens the home page at five, with a reminder at six each day.</summary>
    private void OpenAtFive()
    {
        // The time must not depend on how many frames opening takes.
        Host.Time.Start = Six.AddHours(-1);
        Open("home/", model => model with
        {
            NotificationData = new() { ReminderDays = [.. Enumerable.Repeat(true, 7)], ReminderTime = 18 },
        });
    }

    /// <summary>
    /// The dates lie in the current week or the next, counted from Sunday. On Wednesday the 23rd at
    /// 10:00, day 3 gives today and the 30th, but at 19:00 today's hour has passed. Day 6 reaches
    /// Saturday, 2 January, while day 1 gives only the 28th, as the Monday after it lies beyond the
    /// next week.
    /// </summary>
    [Theory]
    [InlineData("2026-12-23T10:00", 1, "28")]
    [InlineData("2026-12-23T10:00", 3, "23, 30")]
    [InlineData("2026-12-23T19:00", 3, "30")]
    [InlineData("2026-12-23T10:00", 6, "26, 2")]
    public void FindsTheNextDatesOfAReminder(string now, int day, string dates)
    {
        var days = Enumerable.Range(0, 7).Select(index => index == day).ToArray();
        Assert.Equal(dates, string.Join(", ", PracticeReminders
            .GetNotificationsForNextWeek(DateTime.Parse(now), days, 18).Select(static date => date.Day)));
    }

    [Fact]
    public void AReminderIsAtMostFourHoursLate()
    {
        OpenAtFive();
        Host.Pause();
        // Sets the clock to 17:58, reckoned from the current time because opening the page has
        // already used some. The next three minutes then cross six o'clock.
        Host.Time.Start += Six.AddMinutes(-2) - Host.Time.GetUtcNow();
        Host.Time.Advance(TimeSpan.FromMinutes(3));
        Assert.True(Host.Notifications.TryDequeue(out var notice));
        // A brace would mean that a placeholder in the text was not filled in.
        Assert.DoesNotContain("{", notice.Text);
        // The computer sleeps for two days.
        Host.Time.Start += TimeSpan.FromHours(53);
        // It is now the 25th, shortly after 23:00. The latest reminder is five hours old, beyond
        // the limit, and the one of the 24th is older still.
        Host.Time.Advance(TimeSpan.FromMinutes(3));
        Assert.Empty(Host.Notifications);
        // The clock was a month ahead, and is corrected.
        Host.Time.Start += TimeSpan.FromDays(30);
        Host.Time.Advance(TimeSpan.FromMinutes(1));
        // Leads back to 17:55 on the 25th, so six o'clock comes once more. What the program noted
        // while the clock was ahead must not suppress this reminder.
        Host.Time.Start -= TimeSpan.FromDays(30) + TimeSpan.FromHours(5) + TimeSpan.FromMinutes(10);
        Host.Time.Advance(TimeSpan.FromMinutes(10));
        Assert.Single(Host.Notifications);
        // The computer sleeps until two hours after the next one.
        Host.Time.Start += TimeSpan.FromHours(26);
        // 20:06 on the 26th, two hours late and so still within the limit.
        Host.Time.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal(2, Host.Notifications.Count);
        Host.Resume();
    }

    /// <summary>The learner has asked for this hour, whatever they do before it.</summary>
    [Fact]
    public void AReminderComesAlsoAfterPracticeAndDuringASong()
    {
        OpenAtFive();
        Progression.Complete("tune/");
        Progression.Complete("karaoke/101/player/");
        // Moves to about 17:46, so that the song is open when the hour comes.
        Host.Time.Start += TimeSpan.FromMinutes(46);
        RouterSingleton.PushUrl("karaoke/101/player/");
        Host.Step(120);
        // Stops at 17:59 to show that nothing comes early; two more minutes then cross the hour.
        Host.Time.Advance(Six.AddMinutes(-1) - Host.Time.GetUtcNow());
        Assert.Empty(Host.Notifications);
        Host.Time.Advance(TimeSpan.FromMinutes(2));
        Assert.Single(Host.Notifications);

        // The learner chooses a later hour.
        CoreModelLocator.CoreModel.CursorNotificationData().Swap(static chosen => chosen with { ReminderTime = 20 });
        // Lets the program take up the new hour before the clock moves on to 20:01.
        Host.Step(5);
        Host.Time.Advance(TimeSpan.FromHours(2));
        Assert.Equal(2, Host.Notifications.Count);
    }

    [Theory]
    [InlineData(false, "Never shown", "Saved, but this computer can't show them yet.")]
    [InlineData(true, "Notifications are off", "Saved. They come once you allow notifications.")]
    public void TellsWhyRemindersCannotBeShown(bool canNotify, string remark, string toast)
    {
        Host.CanNotify = canNotify;
        Open();
        // Opening the settings acts as a switch in this host, so a single call turns notifications
        // off. The days are saved in both cases, only the explanation differs.
        if (canNotify)
            LocalNotificationManager.OpenNotificationSettings();
        Host.Step();
        RouterSingleton.PushUrl("streak/reminders/");
        Host.WaitFor(remark);
        Host.Step(30);
        Host.Click("Mon");
        Host.Click("Save");
        Host.StepUntil(() => Host.Stage.Scenes.FindAll<TextLabel>().Exists(
            label => label.Text == toast));
    }

    [Fact]
    public void LeavesRemindersToTheSystemWhereItSupportsThem()
    {
        Host.Time.Start = new(2026, 12, 23, 17, 58, 0, TimeSpan.Zero);
        Host.WeeklyStartText = "";
        Open("streak/reminders/", static model => model with
        {
            NotificationData = new()
            {
                ReminderDays = [.. Enumerable.Range(0, 14).Select(static day => day % 7 is 1 or 3)], ReminderTime = 18,
            },
        });
        Host.StepUntil(() => Host.WeeklyStartText == "Monday Wednesday 18: --remind 18 Monday,Wednesday");
        Host.Step();
        // Crosses 18:00 on a chosen Wednesday. A notice from the program would come on top of the
        // system's own.
        Host.Time.Advance(TimeSpan.FromMinutes(3));
        Assert.Empty(Host.Notifications);
        // The first call turns notifications off, which has to withdraw the weekly entry; the
        // second turns them on and has to restore it.
        LocalNotificationManager.OpenNotificationSettings();
        Host.StepUntil(() => Host.WeeklyStartText == "");
        LocalNotificationManager.OpenNotificationSettings();
        Host.StepUntil(() => Host.WeeklyStartText.StartsWith("Monday"));
        Assert.Null(Host.Stage.Scenes.Find("Only while open"));

        // Null stands for a system that can't start the program by itself. Saving another day then
        // has to tell the learner that reminders need the program open.
        Host.WeeklyStartText = null;
        Host.Click("Tue");
        Host.Click("Save");
        Host.WaitFor("Only while open");
    }

    /// <summary>Otherwise the next person at this computer would be reminded, even while the program is
    /// closed.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void RemindersLeaveWithTheLearner(bool isOffline)
    {
        Host.WeeklyStartText = "";
        Open();
        var controller = AuthenticationController.Instance;
        Host.Wait(controller.SignUpAsync("noa@example.org", "four strings"));
        CoreModelLocator.CoreModel.CursorNotificationData().Reset(
            new() { ReminderDays = [false, true], ReminderTime = 18 });
        Host.StepUntil(() => Host.WeeklyStartText == "Monday 18: --remind 18 Monday");
        // The reminders have to reach the account before the connection may be cut, or the login
        // at the end would have nothing to bring back.
        Wait(Cloud.SettleAsync());
        Cloud.SimulatesOffline = isOffline;
        Host.StepUntil(() => Cloud.IsConnected != isOffline);
        Host.Wait(controller.LogOutAsync());
        // Offline no profile can arrive after logging out, so only the connected case waits for
        // one.
        Host.StepUntil(() => isOffline || CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Step(60);
        Assert.Equal("", Host.WeeklyStartText);
        Assert.Null(CoreModelLocator.CoreModel.Value.NotificationData.ReminderDays);

        // Logging in again shows that the reminders were only taken from this computer, not
        // deleted from the account.
        Cloud.SimulatesOffline = false;
        Host.StepUntil(() => Cloud.IsConnected);
        Host.Wait(controller.LogInAsync("noa@example.org", "four strings"));
        Host.StepUntil(() => Host.WeeklyStartText == "Monday 18: --remind 18 Monday");
    }
}
