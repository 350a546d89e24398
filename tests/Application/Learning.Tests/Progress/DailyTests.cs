using Modules.Audio;
using Orvo.Music.Instrument;
using Tirro.Challenge;
using Tirro.DailyPractice;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>The chests and the practice tasks, which change every day.</summary>
public sealed class DailyTests : ApplicationTest
{
    private static TirroModel Model => CoreModelLocator.CoreModel.Value;

    private static PracticeSession Practice => Model.PracticeSessionData.CurrentPracticeSession;

    private void OpenHome()
    {
        Open();
        Host.StepUntil(() =>
            DailyChallengeManager.Instance?.GetChallengeObservable() is { Value.ShouldGenerateNew: false }
            && ActivityDataManager.Instance?.ActivityNodes is not null && Practice.Tasks is not null);
        Host.Step(5);
    }

    /// <summary>Sets the tasks of the chests.</summary>
    private void SetObjectives(params ChallengeType[] types)
    {
        var objectives = types.Select(static (type, i) => new DailyChallengeObjective
        {
            Id = $"{i}", Type = type, Title = $"{type}", Tier = (ChallengeTier)i, TargetValue = 1,
        });
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(today => today.WithObjectives([.. objectives]));
        Host.Step(2);
    }

    private void Complete(string activity)
    {
        Progression.Complete(activity);
        Host.Step(5);
    }

    [Fact]
    public void TheDailyStreakEndsAfterAMissedDay()
    {
        Host.Time.Start = new(2026, 12, 30, 23, 50, 0, TimeSpan.Zero);
        OpenHome();
        List<int> streaks = [];
        // The last but one corrects a clock that was a year ahead.
        foreach (var days in new[] { 0.01, 0.01, 1, 2, 365, -365, 0.01 })
        {
            SetObjectives(ChallengeType.PlaySongs);
            Complete("karaoke/101/player/");
            streaks.Add(Model.DailyChallengeData.StreakCount);
            var yesterday = Model.DailyChallengeData.ChallengeDate;
            Host.Time.Start += TimeSpan.FromDays(days);
            Host.Step(60 * 31);
            Assert.Equal(Host.Stage.Clock.LocalNow.Date, Model.DailyChallengeData.ChallengeDate);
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
        SetObjectives(ChallengeType.PlaySongs, ChallengeType.EarnXP, ChallengeType.CompleteQuizzes);
        if (byLink)
            RouterSingleton.HandleLink("karaoke/101/player/");
        else
            RouterSingleton.PushUrl("karaoke/101/player/");
        Host.Step(30);
        Complete("karaoke/101/player/");
        Host.Step(60);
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
            var next = Model;
            CoreModelLocator.CoreModel.Swap(static learner => learner with { ProfileLoaded = false });
            Host.Step(5);
            CoreModelLocator.CoreModel.Swap(_ => next);
        }

        RouterSingleton.PushUrl("play/");
        Host.Step(100);
        Assert.Equal(!isLoggedOut, PopupManager.Instance!.IsPopupOpen);
    }

    /// <summary>There is nothing to open yet.</summary>
    [Fact]
    public void ATaskThatIsPartlyDoneInterruptsNobody()
    {
        OpenHome();
        SetObjectives(ChallengeType.CompleteQuizzes);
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
        Host.Time.Start = new(2026, 12, 30, 23, 59, 45, TimeSpan.Zero);
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs, ChallengeType.EarnXP, ChallengeType.CompleteQuizzes);
        RouterSingleton.PushUrl("karaoke/101/player/");
        Host.Step(30);
        Complete("karaoke/101/player/");
        Host.StepQuicklyUntil(() => Model.DailyChallengeData.ChallengeDate.Day == 31);
        RouterSingleton.GoBack();
        Host.Step(100);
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
        if (isOpening)
        {
            Host.Step(100);
            Host.Click("Open your chest");
            Host.Step(100);
            Assert.Equal([true, false, false], Model.DailyChallengeData.Objectives.Select(static o => o.IsClaimed));
        }

        Host.Time.Start += TimeSpan.FromMinutes(15);
        Host.StepQuicklyUntil(static () => Model.DailyChallengeData.ChallengeDate.Day == 31);
        var message = isOpening ? "Your last chest was still full" : "Your last chests were still full";
        // The popups come first, then the toast.
        Host.StepUntil(() =>
        {
            if (PopupManager.Instance!.IsPopupOpen)
                Host.PressKey(Key.Escape);
            return Host.Stage.Scenes.FindAll<TextLabel>().Exists(label => label.Text.StartsWith(message));
        });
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
        Host.Time.Start += TimeSpan.FromHours(8);
        Host.StepQuicklyUntil(() => Greeting() == "Good morning");

        string? Greeting() => Host.Find("Time of day").GetBelow<TextLabel>()?.Text;
    }

    [Fact]
    public void SeveralRewardsCanBeClosedQuickly()
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        AudioRouting.IsWearingHeadphones = true;
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs);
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

        HashSet<string> popups = [];
        Host.StepUntil(static () => PopupManager.Instance!.IsPopupOpen);
        PutAway();
        Assert.Superset(new HashSet<string> { "Streak", "Module completed" }, popups);
        Assert.DoesNotContain("Daily challenge", popups);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        // The last chest is opened on the next page.
        RouterSingleton.PushUrl("play/");
        Host.StepUntil(static () => PopupManager.Instance!.IsPopupOpen);
        PutAway();
        Assert.Contains("Daily challenge", popups);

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

    [Fact]
    public void ThreeModulesUnlockTheDailyPractice()
    {
        OpenHome();
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        Assert.True(Practice.Locked);
        Assert.False(IsCounted("0/4"));
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(
            static visits => visits.WithCollectionCompleted("module_1_1")
            .WithCollectionCompleted("module_1_2").WithCollectionCompleted("module_1_3"));
        Host.Step(5);
        Assert.True(IsCounted("0/4"));
        Assert.Equal(4, Practice.Tasks?.DistinctBy(static task => task.cardType).Count());
        Assert.All(Practice.Tasks!, static task => Assert.True(int.Parse(task.unlockedAt) <= 3));

        SetObjectives(ChallengeType.CompletePracticeSession);
        var staleTask = PracticeTaskCards.FindNextLink(Practice);
        for (var i = 0; i < 4; i++)
            Complete($"{Practice.Tasks![i].link.Split('?')[0]}?practice_session_task={i}");
        Assert.True(Practice.Completed);
        Assert.True(Model.DailyChallengeData.IsCompleted);
        Host.Time.Start += TimeSpan.FromDays(1);
        Host.Step(60 * 31);
        Assert.False(Practice.Completed);
        Complete(staleTask!);
        Assert.DoesNotContain(Practice.Tasks!, static task => task.Completed);
        Complete(PracticeTaskCards.FindNextLink(Practice)!);
        Assert.True(Practice.Tasks![0].Completed);

        bool IsCounted(string tasks) =>
            Host.Find("Progress so far").GetAllBelow<TextLabel>().Any(label => label.Text == tasks);
    }

    /// <summary>The song that brings a new level fills a chest, too.</summary>
    [Fact]
    public void ANewLevelIsShownAfterTheChests()
    {
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs);
        CoreModelLocator.CoreModel.CursorProgressionData().CursorCategoryLevelData().Swap(
            static levels => levels with { SongsXp = 19 });
        Host.Step(5);
        Complete("karaoke/101/player/");
        Host.WaitFor("Daily challenge");
        Host.Step(120);
        Assert.False(Host.Stage.Scenes.Find("Earned")?.Active == true);
        Host.PressKey(Key.Escape);
        Host.StepUntil(() => Host.Stage.Scenes.Find("Earned")?.GetAllBelow<TextLabel>()
            .Any(static label => label.Text == "LVL:2") == true);
    }

    [Fact]
    public void TheXpOfYesterdaysChestsDontCountToday()
    {
        OpenHome();
        for (var day = 0; day < 20; day++)
        {
            SetObjectives(ChallengeType.PlaySongs);
            Complete("karaoke/101/player/");
            DailyChallengeManager.Instance!.ForceGenerateNewChallenge();
            Host.Step(5);
            Assert.All(Model.DailyChallengeData.Objectives, static chest => Assert.Equal(0, chest.CurrentProgress));
        }
    }

    [Fact]
    public void APracticeThatIsDoneIsNotAskedFor()
    {
        OpenHome();
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits => visits.WithFirstModule("standard", 9));
        Host.Step(5);
        Assert.True(IsAskedFor());
        foreach (var _ in Practice.Tasks!)
            Complete(PracticeTaskCards.FindNextLink(Practice)!);
        Assert.False(IsAskedFor());

        bool IsAskedFor()
        {
            var isAskedFor = false;
            for (var day = 0; day < 60; day++)
            {
                DailyChallengeManager.Instance!.ForceGenerateNewChallenge();
                Host.Step();
                isAskedFor |= Model.DailyChallengeData.Objectives.Exists(
                    static chest => chest.Type == ChallengeType.CompletePracticeSession);
            }

            return isAskedFor;
        }
    }

    [Fact]
    public void TheNextPracticeHasOtherTasks()
    {
        OpenHome();
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits => visits.WithFirstModule("standard", 9));
        Host.Step(5);
        var kindsWithOneTask = PracticeSessionsManager.Instance!.PracticeSessionTasks!.Tasks
            .Where(static task => int.Parse(task.unlockedAt) < 9).GroupBy(static task => task.cardType)
            .Where(static kind => kind.Count() == 1).Select(static kind => kind.Key).ToArray();
        for (var day = 0; day < 20; day++)
        {
            var yesterday = Practice.Tasks!;
            PracticeSessionsManager.Instance.CreateNewPracticeSession(animateOpen: false);
            Host.Step();
            Assert.Equal(4, Practice.Tasks!.Count);
            Assert.DoesNotContain(
                Practice.Tasks, task => yesterday.Contains(task) && !kindsWithOneTask.Contains(task.cardType));
        }
    }

    /// <summary>Home also offers the song among today's songs.</summary>
    [Fact]
    public void ATaskIsCompletedWhereverTheLearnerDoesIt()
    {
        OpenHome();
        CoreModelLocator.CoreModel.CursorPracticeSessionData().CursorCurrentPracticeSession().Reset(new(
            Host.Stage.Clock.LocalNow.DateTime,
            [
                new() { link = "karaoke/101/player/" }, new() { link = "practice/chordquiz/3-6?chords=F,Am,C" },
                new() { link = "practice/strum/8-2?bpm=60" },
            ],
            default, Locked: false, Animate: false));
        Host.Step();
        Complete("karaoke/101/player/?playlist=mine&index=2");
        Complete("lesson/3-6?collection=module_1_3&lesson_number=6&module_number=3");
        Assert.Equal([true, true, false], Practice.Tasks!.Select(static task => task.Completed));
    }

    [Fact]
    public void SkippedModulesCountForTheDailyPractice()
    {
        OpenHome();
        Assert.True(Practice.Locked);
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(
            static visits => visits.WithCollectionCompleted("module_1_1").WithFirstModule("standard", 9));
        Host.Step(5);
        Assert.Equal(4, Practice.Tasks?.Count);
        var chords = ActivityDataManager.Instance!.GetLearnedChordsForLearningPathProgress();
        Assert.Equal(("C", "A"), (chords[0], chords[^1]));
    }

    /// <summary>The learner may know the song's chords long before its strumming pattern.</summary>
    [Fact]
    public void ASongIsOfferedForPracticeOnceItsLessonIsReached()
    {
        OpenHome();
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(
            static visits => visits.WithFirstModule("standard", 6));
        Host.Step(5);
        Host.StepUntil(static () => Songs().Any());
        Assert.Equal([("karaoke/101/player/", "5"), ("karaoke/102/player/", "11")], Songs());

        static IEnumerable<(string, string)> Songs() =>
            (PracticeSessionsManager.Instance?.PracticeSessionTasks?.Tasks ?? [])
                .Where(static task => task.cardType == "play").Select(static task => (task.link, task.unlockedAt))
                .Order();
    }

    [Fact]
    public void EachKindOfPracticeTaskHasItsOwnLabel()
    {
        string[] kinds =
            ["practice", "strum", "skill_jam", "skill_practice", "skill_quiz", "skill_tempotrainer", "play"];
        Assert.Distinct(kinds.Select(static kind => PracticeTaskKind.Of(kind, "").Label));
    }

    [Fact]
    public void EachInstrumentHasItsOwnDailyPractice()
    {
        OpenHome();
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(
            static visits => visits.WithCollectionCompleted("module_1_1")
            .WithCollectionCompleted("module_1_2").WithCollectionCompleted("module_1_3"));
        Host.Step(5);
        Take(TuningType.Baritone);
        Assert.True(Practice.Locked);
        Take(TuningType.LowG);
        Assert.Equal(4, Practice.Tasks?.Count);
        Complete(PracticeTaskCards.FindNextLink(Practice)!);
        Take(TuningType.Baritone);
        Assert.True(Practice.Tasks?[0].Completed);

        void Take(TuningType tuning)
        {
            CoreModelLocator.CoreModel.Swap(model => model with
            {
                InstrumentDefinitionData = model.InstrumentDefinitionData with { UkuleleTuning = tuning },
            });
            Host.Step(5);
        }
    }

    [Fact]
    public void LoggingInCreatesTheTasksOfToday()
    {
        OpenHome();
        var yesterday = Host.Stage.Clock.LocalNow.DateTime.AddDays(-1);
        CoreModelLocator.CoreModel.Swap(model => model with
        {
            DailyChallengeData = new DailyChallengeData().WithNewChallenge(yesterday, []),
            PracticeSessionData = model.PracticeSessionData with
            {
                CurrentPracticeSession = new(yesterday, [new() { Completed = true }], yesterday, false, false),
            },
        });
        Host.Step();
        TirroLogic.Instance!.ProfileLoaded.Raise();
        Host.Step(5);
        Assert.Equal(yesterday.Date.AddDays(1), Practice.Timestamp.Date);
        Assert.Equal(3, Model.DailyChallengeData.Objectives.Count);
    }

    [Fact]
    public void LoggingInKeepsTodaysPracticeOfTheInstrument()
    {
        OpenHome();
        PracticeSession today = new(Host.Stage.Clock.LocalNow.DateTime, [new()], default, false, false);
        var other = Model with
        {
            InstrumentDefinitionData = new(TuningType.Baritone),
            PracticeSessionData = Model.PracticeSessionData with { CurrentPracticeSession = today },
        };
        CoreModelLocator.CoreModel.Swap(static _ => new TirroModel());
        Host.Step(5);
        CoreModelLocator.CoreModel.Swap(_ => other);
        Host.Step(5);
        Assert.Equal(today, Practice);
    }

    [Fact]
    public void ChangingTheInstrumentReplacesObjectivesThatAreLocked()
    {
        OpenHome();
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(
            static visits => visits.WithFirstModule("standard", 9));
        Host.Step(5);
        SetObjectives(ChallengeType.PlaySongs, ChallengeType.CompletePracticeSession);
        Complete("karaoke/101/player/");
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(static _ => new(TuningType.Baritone));
        Host.Step(5);
        Assert.True(Practice.Locked);
        var chests = Model.DailyChallengeData.Objectives;
        Assert.Equal((ChallengeType.PlaySongs, true), (chests[0].Type, chests[0].IsCompleted));
        Assert.NotEqual(ChallengeType.CompletePracticeSession, chests[1].Type);
    }

    [Fact]
    public void RepeatsAChordAloneBeforeItsChanges()
    {
        PracticeSession session = new()
        {
            Tasks = [new() { link = "practice/chord/6-2?chords=G,G,G&chords=C,G,Am,G" }],
        };
        Assert.Equal(["G,G,G", "C,G,Am,G"], Url.Parse(PracticeTaskCards.FindNextLink(session)).Query!["chords"]);
    }

    [Fact]
    public void InvalidPracticeDataIsLoggedAndLocksThePractice()
    {
        OpenHome();
        PracticeSessionsManager.Instance!.LoadPracticeSessionData(JsonNode.Parse("""
            [{
              "title": "Chords", "card_type": "practice", "module_number": "one", "link": "a", "tuning_type": "standard"
            }]
            """));
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits => visits
            .WithCollectionCompleted("module_1_1").WithCollectionCompleted("module_1_2")
            .WithCollectionCompleted("module_1_3"));
        Host.Step(5);
        Assert.True(Practice.Locked);
        Assert.Contains(Host.Log, static line =>
            line.Text.StartsWith("[PracticeSessions] Practice Sessions could not generate practice session from data"));
    }

    [Fact]
    public void AnInvalidSettingOfThePracticeDoesNotAffectOthers()
    {
        var rules = PracticeSessionRules.Read(new FixedConfig
        {
            ["t3_practice_session_rc_enable"] = "true", [PracticeSessionRules.ConfigKeyStart] = "5",
            [PracticeSessionRules.ConfigKeyEnd] = "9", [PracticeSessionRules.StandardKey] = "{",
            [PracticeSessionRules.BaritoneKey] = """{ "terms": ["low"] }""",
        });
        Assert.Equal(
            (5, "module", "low"),
            (rules.ModulesToUnlock, rules.SearchTermsStandard[0], rules.SearchTermsBaritone[0]));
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
        timer.OnPageOpened("lesson/1-1?lesson_number=1&module_number=1");
        Host.Step(60 * 3);
        timer.OnPageOpened("home/");
        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        timer.OnPageOpened("lesson/1-1?lesson_number=1&module_number=1");
        Host.Step(60 * 5);
        Host.Pause();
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
        Host.Step(60 * 3 + 30);
        tracker.UpdateCurrentActivity();
        Host.Step(5);
        Assert.Equal(3, Counted());
        timer.PauseTracking();
        Host.Step(60 * 5);
        Host.Pause();
        Host.Resume();
        Host.Step(60 * 5);
        Assert.Equal(3, Counted());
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
        Host.Step();
        Complete("karaoke/101/player/");
        Assert.Equal(Host.Stage.Clock.LocalNow.Date, Practice.Timestamp.Date);
        Assert.Equal(Practice.Timestamp.Date, Model.DailyChallengeData.ChallengeDate.Date);
        Assert.True(Model.PracticeSessionData.DailySongCompletion);
    }

    [Fact]
    public void TheDailyPracticeWaitsForTheSongs()
    {
        TaskCompletionSource songs = new();
        var original = Cloud.Web.Interceptor!;
        Cloud.Web.Interceptor = async request =>
        {
            if (request.RequestUri?.AbsolutePath.StartsWith("/songs/") == true)
                await songs.Task;
            return await original(request);
        };
        Open();
        Host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Step(30);
        Assert.Null(Practice.Tasks);
        // Home doesn't offer the tasks of yesterday until then.
        var today = Host.Stage.Clock.LocalNow.DateTime;
        CoreModelLocator.CoreModel.CursorPracticeSessionData().CursorCurrentPracticeSession().Swap(
            _ => new(today.AddDays(-1), [new() { link = "tune/" }], default, false, false));
        Host.Step(30);
        Assert.Null(Host.Stage.Scenes.Find("Practise"));
        songs.SetResult();
        Host.StepUntil(() => Practice.Timestamp.Date == today.Date);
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
        Host.StepQuicklyUntil(() => Model.DailyChallengeData.ChallengeDate != yesterday);
        Assert.Equal(0, tracker.GetTotalTimeForActivity(ChallengeType.SpendTimeStrumming));
        Host.Step(60 * 10);
        tracker.StopCurrentTracking();
        Assert.InRange(tracker.GetTotalTimeForActivity(ChallengeType.SpendTimeStrumming), 10, 10.1);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(100)]
    public void ThePopupAnimatesTheLastStepOfAFullChest(int steps)
    {
        OpenHome();
        SetObjectives(ChallengeType.PlaySongs);
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(today => today.WithObjectives(
            [.. today.Objectives.Select(task => (task with { TargetValue = steps }).WithProgress(steps))]));
        Host.Step(2);
        DailyChallengeManager.Instance!.ShowDailyChallengeUpdatePopup();
        Host.WaitFor("Chest of the day");
        Assert.Equal($"{steps - 1}/{steps}", Counted());
        Host.Step(100);
        Assert.Equal($"{steps}/{steps}", Counted());
        Assert.NotNull(Host.Find("Chest of the day").GetBelow<ShakeAnimation>());

        string? Counted() => Host.Find("Chest of the day").Find("Count")?.Get<TextLabel>()?.Text;
    }
}
