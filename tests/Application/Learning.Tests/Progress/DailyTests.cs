/*
 * Checks the streak, the chests, the practice time, the greeting and the popups that reward a
 * learner. Tests fix the chests with SetObjectives, report activities with Complete, and then
 * compare the model with what the popups and labels show. A new day is simulated by moving
 * Host.Time.Start and stepping until the managers notice it. Sixty steps amount to one second,
 * which the tests of practice time rely on. Popups wait for the right page, so several tests leave
 * a page before they expect one.
 */
using Modules.Audio;
using Orvo.Music.Instrument;
using Tirro.Challenge;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>The streak, the chests and the time of practice, which change every day.</summary>
public sealed class DailyTests : DailyTest
{
    [Fact]
    public void TheDailyStreakEndsAfterAMissedDay()
    {
        Host.Time.Start = new(2026, 12, 30, 23, 50, 0, TimeSpan.Zero);
        OpenHome();
        SkipAsExperienced(9);
        // Starting at 23:50 on the 30th, 0.01 days are about 14 minutes. The song counts 1 on the
        // 30th, 2 on the 31st, still 2 later that day, and 3 on January 1. Two days on, January 2
        // was missed and the streak restarts at 1; the jumps of a year also leave it at 1.
        List<int> streaks = [];
        // The last but one corrects a clock that was a year ahead.
        foreach (var days in new[] { 0.01, 0.01, 1, 2, 365, -365, 0.01 })
        {
            // Fresh chests in each round, so that the song can fill one again.
            SetObjectives(ChallengeType.PlaySongs);
            Complete("karaoke/101/player/");
            streaks.Add(Model.DailyChallengeData.StreakCount);
            var yesterday = Model.DailyChallengeData.ChallengeDate;
            Host.Time.Start += TimeSpan.FromDays(days);
            Host.Step(60 * 31);
            // Chests and practice have to follow the clock in both directions, also when it is set
            // back.
            Assert.Equal(Host.Stage.Clock.LocalNow.Date, Model.DailyChallengeData.ChallengeDate);
            Assert.Equal(Host.Stage.Clock.LocalNow.Date, Practice.Timestamp.Date);
            // Within the same day the chests stay completed, so this is checked only after a
            // change of date.
            if (yesterday != Model.DailyChallengeData.ChallengeDate)
                Assert.False(Model.DailyChallengeData.IsCompleted);
        }

        Assert.Equal([1, 2, 2, 3, 1, 1, 1], streaks);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheRewardsOfASongAreShownOnceAfterItWasLeft(bool byLink)
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        AudioRouting.IsWearingHeadphones = true;
        OpenHome();
        // The song fills the first two chests, through playing and through its XP. The quiz chest
        // stays open and must not be claimed.
        SetObjectives(ChallengeType.PlaySongs, ChallengeType.EarnXP, ChallengeType.CompleteQuizzes);
        // A link from outside and a page opened within the app have to behave alike.
        if (byLink)
            RouterSingleton.HandleLink("karaoke/101/player/");
        else
            RouterSingleton.PushUrl("karaoke/101/player/");
        Host.Step(30);
        Complete("karaoke/101/player/");
        Host.Step(60);
        // Nothing may cover the song page while it is open; the rewards wait until it is left.
        Assert.Null(Host.Stage.Scenes.Find("Daily challenge"));
        RouterSingleton.GoBack();
        Host.Step(100);
        Host.Click("Open your chests");
        Host.Step(100);
        Host.Click("Continue");
        // A second press opens the next chest without waiting.
        Host.Step(30);
        Host.Click("Continue");
        Host.Click("Continue");
        Host.Step(60);
        Assert.Equal([true, true, false], Model.DailyChallengeData.Objectives.Select(static chest => chest.IsClaimed));
        // Opening another page must not bring back chests that were already claimed.
        RouterSingleton.PushUrl("settings/");
        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ChestsWhosePageWasLeftAreShownAgainToTheSameLearner(bool isLoggedOut)
    {
        OpenHome();
        SetObjectives(ChallengeType.CompleteQuizzes);
        Complete("chordquiz/");
        Host.WaitFor("Daily challenge");
        if (isLoggedOut)
        {
            // The state is kept and put back after the logout, so the chests are still full. Even
            // so, the popup must not return, because a new login began in between.
            var next = Model;
            CoreModelLocator.CoreModel.Swap(static learner => learner with { ProfileLoaded = false });
            Host.Step(5);
            CoreModelLocator.CoreModel.Swap(_ => next);
        }

        RouterSingleton.PushUrl("play/");
        Host.Step(100);
        // A learner who merely left the page gets the popup again, since the chest wasn't claimed.
        Assert.Equal(!isLoggedOut, PopupManager.Instance!.IsPopupOpen);
    }

    /// <summary>A popup comes only once a chest can be opened.</summary>
    [Fact]
    public void ATaskThatIsPartlyDoneInterruptsNobody()
    {
        OpenHome();
        SetObjectives(ChallengeType.CompleteQuizzes);
        // SetObjectives gives a target of 1, which one quiz would fill. With 2, the first quiz
        // leaves the chest half full and the second completes it.
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(static today =>
            today.WithObjectives([.. today.Objectives.Select(static task => task with { TargetValue = 2 })]));
        Host.Step(2);
        Complete("chordquiz/");
        Host.Step(100);
        Assert.Equal(1, Assert.Single(Model.DailyChallengeData.Objectives).CurrentProgress);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        Complete("chordquiz/");
        Host.WaitFor("Daily challenge");
    }

    [Fact]
    public void NoPopupShowsChestsFilledYesterday()
    {
        // Fifteen seconds before midnight leave enough time to open the app and play the song on
        // the old day.
        Host.Time.Start = new(2026, 12, 30, 23, 59, 45, TimeSpan.Zero);
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs, ChallengeType.EarnXP, ChallengeType.CompleteQuizzes);
        RouterSingleton.PushUrl("karaoke/101/player/");
        Host.Step(30);
        Complete("karaoke/101/player/");
        Host.StepQuicklyUntil(() => Model.DailyChallengeData.ChallengeDate.Day == 31);
        // The popup waits for the learner to leave the song, and by then the chests belong to
        // yesterday.
        RouterSingleton.GoBack();
        Host.Step(100);
        // Other popups may be open, so only the name of this one is ruled out.
        Assert.DoesNotContain(
            PopupManager.Instance!.Container.Object.Children, static popup => popup.Name == "Daily challenge");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AFullChestIsClaimedOnceAfterMidnight(bool isOpening)
    {
        Host.Time.Start = new(2026, 12, 30, 23, 50, 0, TimeSpan.Zero);
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs, ChallengeType.CompleteQuizzes, ChallengeType.TuneUkulele);
        Complete("karaoke/101/player/");
        Complete("chordquiz/");
        // In one case the learner opens the first chest by hand and leaves the second for
        // midnight; in the other both are still closed.
        if (isOpening)
        {
            Host.Step(100);
            Host.Click("Open your chest");
            Host.Step(100);
            Assert.Equal([true, false, false], Model.DailyChallengeData.Objectives.Select(static o => o.IsClaimed));
        }

        Host.Time.Start += TimeSpan.FromMinutes(15);
        Host.StepQuicklyUntil(static () => Model.DailyChallengeData.ChallengeDate.Day == 31);
        // One chest remains if the first was opened, otherwise two, hence singular or plural.
        var message = isOpening ? "Your last chest was still full" : "Your last chests were still full";
        // The popups come first, then the toast.
        Host.StepUntil(() =>
        {
            if (PopupManager.Instance!.IsPopupOpen)
                Host.PressKey(Key.Escape);
            return Host.Stage.Scenes.FindAll<TextLabel>().Exists(label => label.Text.StartsWith(message));
        });
        // Each filled chest brings its reward once, whether it was opened by hand or claimed at
        // midnight. Sorting removes the influence of the order of events.
        Assert.Equal(
            [ProgressionSubtype.BronzeCompletionChords, ProgressionSubtype.SilverCompletionChords],
            Model.ProgressionData.ProgressionEvents.Values.Select(static done => done.progressionSubtype)
                .Where(static kind => $"{kind}".Contains("CompletionChords")).Order());
    }

    [Fact]
    public void TheGreetingFollowsTheTimeOfDay()
    {
        Host.Time.Start = new(2026, 12, 30, 23, 50, 0, TimeSpan.Zero);
        Open("home/");
        Assert.Equal("Good evening", Greeting());
        // From 23:50, eight hours lead to 7:50 and eight more to 15:50.
        Host.Time.Start += TimeSpan.FromHours(8);
        Host.StepQuicklyUntil(() => Greeting() == "Good morning");
        // No steps follow the resume, so the greeting has to be updated by resuming itself.
        Host.Pause();
        Host.Time.Start += TimeSpan.FromHours(8);
        Host.Resume();
        Assert.Equal("Good afternoon", Greeting());

        string? Greeting() => Host.Find("Time of day").GetBelow<TextLabel>()?.Text;
    }

    [Fact]
    public void SeveralRewardsCanBeClosedQuickly()
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        AudioRouting.IsWearingHeadphones = true;
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs);
        // With a goal of one task per day, this song is enough for the streak popup.
        Progression.ProgressionData.Swap(static data => data with { SelectedTasksPerDay = 1 });
        RouterSingleton.PushUrl("karaoke/101/player/");
        Host.Step(30);
        Complete("karaoke/101/player/");
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Streak"));
        RouterSingleton.GoBack();
        foreach (var module in new[] { 1, 2, 3 })
        {
            ModuleCompletedPopup.OpenModuleCompletedPopup(
                JsonNode.Parse($$"""{ "title": "Module {{module}}", "continue_link": "learn/" }"""));
        }

        // Collects the names of popups over both calls of PutAway, since each is gone once it is
        // closed.
        HashSet<string> popups = [];
        Host.StepUntil(static () => PopupManager.Instance!.IsPopupOpen);
        PutAway();
        // The first argument is the required subset: both names must have been seen, and others
        // may be there too.
        Assert.Superset(new HashSet<string> { "Streak", "Module completed" }, popups);
        Assert.DoesNotContain("Daily challenge", popups);
        // Escape closes the module popups without following their links to "learn/".
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        // The last chest is opened on the next page.
        RouterSingleton.PushUrl("play/");
        Host.StepUntil(static () => PopupManager.Instance!.IsPopupOpen);
        PutAway();
        Assert.Contains("Daily challenge", popups);

        // Closes popups one after the other, noting their names before each press. It allows 120
        // steps, or two seconds, for all of them; a popup that is slow to close makes the
        // assertion at the end fail.
        void PutAway()
        {
            for (var i = 0; i < 120 && PopupManager.Instance!.IsPopupOpen; i += 10)
            {
                Host.Step(10);
                popups.UnionWith(PopupManager.Instance!.Container.Object.Children.Select(static popup => popup.Name));
                Host.PressKey(Key.Escape);
            }

            Host.Step(10);
            Assert.False(PopupManager.Instance!.IsPopupOpen);
        }
    }

    /// <summary>The song that brings a new level fills a chest, too.</summary>
    [Fact]
    public void ANewLevelIsShownAfterTheChests()
    {
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs);
        // 19 XP is just short of the next level, so the one song brings level 2.
        CoreModelLocator.CoreModel.CursorProgressionData().CursorCategoryLevelData().Swap(
            static levels => levels with { SongsXp = 19 });
        Host.Step(5);
        Complete("karaoke/101/player/");
        Host.WaitFor("Daily challenge");
        Host.Step(120);
        // The toast for the level may be missing or inactive, but it must not be visible while the
        // popup is open.
        Assert.False(Host.Stage.Scenes.Find("Earned")?.Active == true);
        Host.PressKey(Key.Escape);
        Host.StepUntil(() => Host.Stage.Scenes.Find("Earned")?.GetAllBelow<TextLabel>()
            .Any(static label => label.Text == "LVL:2") == true);

        // The song alone would have brought less, as after an update with other rules.
        var levels = Model.ProgressionData.CategoryLevelData;
        // Loading the profile again checks the stored progress, and must not change levels already
        // reached.
        TirroLogic.Instance!.ProfileLoaded.Raise();
        Host.Step(5);
        Assert.Equal(levels, Model.ProgressionData.CategoryLevelData);
    }

    [Fact]
    public void TheXpOfYesterdaysChestsDontCountToday()
    {
        OpenHome();
        // The generated chests vary, and the mistake would show only when one of them asks for XP,
        // so the change of day is repeated.
        for (var day = 0; day < 20; day++)
        {
            SetObjectives(ChallengeType.PlaySongs);
            Complete("karaoke/101/player/");
            // The new chests come right after the song, whose XP and rewards must not be credited
            // to them.
            DailyChallengeManager.Instance!.ForceGenerateNewChallenge();
            Host.Step(5);
            Assert.All(Model.DailyChallengeData.Objectives, static chest => Assert.Equal(0, chest.CurrentProgress));
        }
    }

    [Fact]
    public void ChangingTheInstrumentReplacesObjectivesThatAreLocked()
    {
        OpenHome();
        SkipAsExperienced(9);
        SetObjectives(ChallengeType.PlaySongs, ChallengeType.CompletePracticeSession, ChallengeType.TuneUkulele);
        Complete("karaoke/101/player/");
        // The baritone's practice is locked, which makes the second objective impossible.
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(static _ => new(TuningType.Baritone));
        Host.Step(5);
        Assert.True(Practice.Locked);
        var chests = Model.DailyChallengeData.Objectives;
        // The finished first chest and the third, which is still possible, stay as they are; only
        // the second is replaced.
        Assert.Equal((ChallengeType.PlaySongs, true), (chests[0].Type, chests[0].IsCompleted));
        Assert.NotEqual(ChallengeType.CompletePracticeSession, chests[1].Type);
        Assert.Equal(ChallengeType.TuneUkulele, chests[2].Type);

        // A song counts for one chest only, so a second one for songs would seem broken.
        SetObjectives(ChallengeType.PlaySongs, ChallengeType.CompletePracticeSession, ChallengeType.EarnXP);
        // The replacement is chosen anew in each round, so one round without a duplicate would
        // prove little.
        for (var i = 0; i < 50; i++)
        {
            var types = DailyChallengeManager.Instance!.ChallengeGenerator.ReplaceImpossibleObjectives(Model)
                .ConvertAll(static chest => chest.Type);
            Assert.Equal(3, types.Distinct().Count());
        }
    }

    [Fact]
    public void OnlyTimeInTheForegroundCounts()
    {
        OpenHome();
        SetObjectives(ChallengeType.SpendTimeLearning);
        var tracker = ActivityTimeTracker.Instance!;
        var timer = tracker.Object.GetOrAdd<GenericActivityTimer>();
        // A few seconds of progress show no popup.
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(static today => today.WithObjectives(
            [.. today.Objectives.Select(static objective => objective with { TargetValue = 7 })]));
        // Three seconds in the lesson, one at home and five in the lesson again: 8 count, which
        // passes the target of 7.
        timer.OnPageOpened("lesson/1-1?lesson_number=1&module_number=1");
        Host.Step(60 * 3);
        timer.OnPageOpened("home/");
        Host.Step(60);
        // At 3 of 7 seconds the chest isn't full, so no popup may appear.
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        timer.OnPageOpened("lesson/1-1?lesson_number=1&module_number=1");
        Host.Step(60 * 5);
        Host.Pause();
        // A whole minute of steps while the app is paused must add nothing to the 8 seconds.
        Host.Step(60 * 60);
        Assert.Equal(8, tracker.GetTotalTimeForActivity(ChallengeType.SpendTimeLearning), 0.2);
        Host.Resume();
        Host.Step(5);
        Assert.True(Model.DailyChallengeData.IsCompleted);
    }

    [Fact]
    public void AStrummingLessonCountsAsStrummingAndLearning()
    {
        OpenHome();
        SetObjectives(ChallengeType.SpendTimeStrumming, ChallengeType.SpendTimeLearning);
        // The target of 60 can't be reached in five seconds, so no chest fills up and progress
        // stays comparable.
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(static today => today.WithObjectives(
            [.. today.Objectives.Select(static objective => objective with { TargetValue = 60 })]));
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        var (url, _) = ActivityDataManager.Instance!.ActivityNodes!.Members.First(
            static lesson => lesson.Value["link"].AsText.StartsWith("practice/strum/"));
        RouterSingleton.PushUrl(url);
        Host.WaitFor("Strumming");
        Host.Step(60 * 5);
        RouterSingleton.GoBack();
        Host.Step(30);
        // Both objectives get the same stretch of time. The range allows for the page's loading
        // and for rounding to whole seconds.
        Assert.All(
            Model.DailyChallengeData.Objectives, static objective => Assert.InRange(objective.CurrentProgress, 3, 6));
    }

    [Fact]
    public void PausedTimeDoesNotCount()
    {
        OpenHome();
        SetObjectives(ChallengeType.SpendTimeStrumming);
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(static today => today.WithObjectives(
            [.. today.Objectives.Select(static objective => objective with { TargetValue = 60 })]));
        var tracker = ActivityTimeTracker.Instance!;
        var timer = tracker.Object.GetOrAdd<GenericActivityTimer>();
        timer.OnPageOpened("strum/island");
        // Three and a half seconds count as 3, since progress is kept in whole seconds.
        Host.Step(60 * 3 + 30);
        tracker.UpdateCurrentActivity();
        Host.Step(5);
        Assert.Equal(3, Counted());
        timer.PauseTracking();
        Host.Step(60 * 5);
        // Pausing and resuming the app must not restart a timer that was paused on its own.
        Host.Pause();
        Host.Resume();
        Host.Step(60 * 5);
        Assert.Equal(3, Counted());
        // An interaction makes the timer run again. The next 2.5 seconds add 2, so 3 becomes 5;
        // the ten seconds in between and the halves don't count.
        timer.OnActivityInteraction();
        Host.Step(60 * 2 + 30);
        timer.OnPageOpened("home/");
        Host.Step(5);
        Assert.Equal(5, Counted());

        static int Counted() => Model.DailyChallengeData.Objectives[0].CurrentProgress;
    }

    [Fact]
    public void AnActivityAfterTheComputerSleptCountsForTheNewDay()
    {
        OpenHome();
        Host.Time.Start += TimeSpan.FromHours(14);
        // A single step is too short for the regular check of the date, so completing the song has
        // to start the new day first.
        Host.Step();
        Complete("karaoke/101/player/");
        Assert.Equal(Host.Stage.Clock.LocalNow.Date, Practice.Timestamp.Date);
        Assert.Equal(Practice.Timestamp.Date, Model.DailyChallengeData.ChallengeDate.Date);
        // The song has to be recorded in the new day's data. If the day were renewed after it,
        // this mark would be lost.
        Assert.True(Model.PracticeSessionData.DailySongCompletion);
    }

    [Fact]
    public void ThePracticeTimeRestartsAtMidnight()
    {
        OpenHome();
        var tracker = ActivityTimeTracker.Instance!;
        tracker.Object.GetOrAdd<GenericActivityTimer>().OnPageOpened("strum/island");
        Host.Step(60 * 5);
        var yesterday = Model.DailyChallengeData.ChallengeDate;
        Host.Time.Start += TimeSpan.FromDays(1);
        // The page stays open over midnight, so the timer keeps running while its total is reset.
        Host.StepQuicklyUntil(() => Model.DailyChallengeData.ChallengeDate != yesterday);
        Assert.Equal(0, tracker.GetTotalTimeForActivity(ChallengeType.SpendTimeStrumming));
        Host.Step(60 * 10);
        tracker.StopCurrentTracking();
        // Only the ten seconds since the reset count, not the five from the day before.
        Assert.InRange(tracker.GetTotalTimeForActivity(ChallengeType.SpendTimeStrumming), 10, 10.1);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(100)]
    public void ThePopupAnimatesTheLastStepOfAFullChest(int steps)
    {
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs);
        // The chest is full from the start, with a progress equal to its target of 1 or 100.
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(today => today.WithObjectives(
            [.. today.Objectives.Select(task => (task with { TargetValue = steps }).WithProgress(steps))]));
        Host.Step(2);
        DailyChallengeManager.Instance!.ShowDailyChallengeUpdatePopup();
        Host.WaitFor("Chest of the day");
        // The count starts one step short, at 0/1 or 99/100, and then reaches the full 1/1 or
        // 100/100. It doesn't run through all hundred.
        Assert.Equal($"{steps - 1}/{steps}", Counted());
        Host.Step(100);
        Assert.Equal($"{steps}/{steps}", Counted());
        Assert.NotNull(Host.Find("Chest of the day").GetBelow<ShakeAnimation>());

        string? Counted() => Host.Find("Chest of the day").Find("Content/Count")?.Get<TextLabel>()?.Text;
    }
}
