/*
 * Checks how the daily practice is unlocked, filled with tasks, completed and replaced on a new
 * day. Tests change the learner's visits, tuning or clock, step the host so that the managers
 * react, and read the current session from the shared model through Practice. Tasks are completed
 * by reporting an activity URL, as the app's pages would, and PracticeTaskCards.FindNextLink
 * supplies the next one. Since the choice of tasks varies, some tests repeat it many times before
 * they judge it.
 */
using Orvo.Music.Instrument;
using Tirro.Challenge;
using Tirro.DailyPractice;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>The tasks of the daily practice.</summary>
public sealed class DailyPracticeTests : DailyTest
{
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
        // Tasks may only come from the three modules that were completed.
        Assert.All(Practice.Tasks!, static task => Assert.True(int.Parse(task.unlockedAt) <= 3));

        SetObjectives(ChallengeType.CompletePracticeSession);
        // Kept to be completed on the next day, when it belongs to an old practice.
        var staleTask = PracticeTaskCards.FindNextLink(Practice);
        // The first one is done again after the others.
        foreach (var i in new[] { 0, 1, 2, 3, 0 })
            Complete($"{Practice.Tasks![i].link.Split('?')[0]}?practice_session_task={i}");
        Assert.True(Practice.Completed);
        // Repeating the first task after the practice was complete must not reward the practice a
        // second time.
        Assert.Single(
            Model.ProgressionData.ProgressionEvents.Values,
            static done => done.progressionSubtype == ProgressionSubtype.DailyPractice);
        Assert.True(Model.DailyChallengeData.IsCompleted);
        Host.Time.Start += TimeSpan.FromDays(1);
        // Moving the clock isn't enough: it takes about half a minute of steps until the new day
        // is noticed.
        Host.Step(60 * 31);
        Assert.False(Practice.Completed);
        // Yesterday's link may complete a task of today only if both lead to the same page. The
        // query is cut off for this comparison because it can differ between days.
        Complete(staleTask!);
        // Some exercises are the only ones of their kind, and come every day.
        Assert.DoesNotContain(
            Practice.Tasks!, task => task.Completed && task.link.Split('?')[0] != staleTask!.Split('?')[0]);
        Complete(PracticeTaskCards.FindNextLink(Practice)!);
        Assert.True(Practice.Tasks![0].Completed);

        // Looks for a label with exactly this text, so "0/4" is missing as long as the practice is
        // locked.
        bool IsCounted(string tasks) =>
            Host.Find("Progress so far").GetAllBelow<TextLabel>().Any(label => label.Text == tasks);
    }

    [Fact]
    public void APracticeThatIsDoneIsNotAskedFor()
    {
        OpenHome();
        SkipAsExperienced(9);
        // Shows that the chest can come up at all. Without this, the last assertion could pass for
        // the wrong reason.
        Assert.True(IsAskedFor());
        // Runs once per task. Each completion makes FindNextLink return the next open task.
        foreach (var _ in Practice.Tasks!)
            Complete(PracticeTaskCards.FindNextLink(Practice)!);
        Assert.False(IsAskedFor());

        // Objectives vary from one generation to the next, so a single day without this type
        // proves little. Sixty days make a chance result very unlikely.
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
        SkipAsExperienced(9);
        // A kind with a single unlocked task has nothing to alternate with and may repeat. The
        // limit is "< 9" because skipping to module 9 makes the modules before it known, not
        // module 9 itself.
        var kindsWithOneTask = PracticeSessionsManager.Instance!.PracticeSessionTasks!.Tasks
            .Where(static task => int.Parse(task.unlockedAt) < 9).GroupBy(static task => task.cardType)
            .Where(static kind => kind.Count() == 1).Select(static kind => kind.Key).ToArray();
        for (var day = 0; day < 20; day++)
        {
            // Taken before the new session replaces the list in the model.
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
        // A practice with fixed links replaces the generated one, so that the test knows which
        // activities match.
        CoreModelLocator.CoreModel.CursorPracticeSessionData().CursorCurrentPracticeSession().Reset(new(
            Host.Stage.Clock.LocalNow.DateTime,
            [
                new() { link = "karaoke/101/player/" }, new() { link = "practice/chordquiz/3-6?chords=F,Am,C" },
                new() { link = "practice/strum/8-2?bpm=60" },
            ],
            default, Locked: false, Animate: false));
        Host.Step();
        // The song counts although it was started from a playlist, with a query that the task's
        // link lacks.
        Complete("karaoke/101/player/?playlist=mine&index=2");
        // The lesson 3-6 completes the chord quiz 3-6 although the page differs. No activity
        // matches 8-2, so the third task stays open.
        Complete("lesson/3-6?collection=module_1_3&lesson_number=6&module_number=3");
        Assert.Equal([true, true, false], Practice.Tasks!.Select(static task => task.Completed));
    }

    [Fact]
    public void ATaskThatIsDoneOverMidnightCountsForTheNewDay()
    {
        // Ten minutes before midnight: the first task still belongs to the 30th, and moving the
        // clock by 15 minutes reaches the 31st.
        Host.Time.Start = new(2026, 12, 30, 23, 50, 0, TimeSpan.Zero);
        OpenHome();
        SkipAsExperienced(9);
        Complete(PracticeTaskCards.FindNextLink(Practice)!);
        var task = PracticeTaskCards.FindNextLink(Practice)!;
        // The task is opened before midnight and finished after it.
        RouterSingleton.PushUrl(task);
        Host.Step(30);
        Host.Time.Start += TimeSpan.FromMinutes(15);
        Host.StepQuicklyUntil(static () => Practice.Timestamp.Day == 31);
        Assert.Equal(4, Practice.Tasks!.DistinctBy(static next => next.cardType).Count());
        // The task completed on the 30th must not carry over into the new practice.
        Assert.DoesNotContain(Practice.Tasks!, static next => next.Completed);
        Complete(task);
        // The new practice has to include the task that was open at midnight, or its completion
        // would be lost. Exactly one task is completed, and its page is the one that was open.
        Assert.Equal(
            task.Split('?')[0], Assert.Single(Practice.Tasks!, static next => next.Completed).link.Split('?')[0]);
    }

    [Fact]
    public void SkippedModulesCountForTheDailyPractice()
    {
        OpenHome();
        Assert.True(Practice.Locked);
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(
            static visits => visits.WithCollectionCompleted("module_1_1"));
        // One completed module leaves the practice locked. The skip supplies the others, as
        // experienced learners are taken to know them.
        SkipAsExperienced(9);
        Assert.Equal(4, Practice.Tasks?.Count);
        var chords = ActivityDataManager.Instance!.GetLearnedChordsForLearningPathProgress();
        // The chords come in the order of the path, so checking both ends shows that the skipped
        // modules in between were included.
        Assert.Equal(("C", "A"), (chords[0], chords[^1]));
    }

    /// <summary>Some modules are also courses, which beginners can take at any time.</summary>
    [Fact]
    public void ACourseTeachesNothingOfTheModulesBeforeIt()
    {
        OpenHome();
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits => visits
            .WithCollectionCompleted("module_1_1").WithCollectionCompleted("module_3_9")
            .WithCollectionCompleted("module_4_14"));
        Host.Step(5);
        // Only the chords of the three completed modules count. Reaching module 14 must not imply
        // the modules from 2 to 13 that lie between.
        Assert.Equal(["C", "A7", "E7"], ActivityDataManager.Instance!.GetLearnedChordsForLearningPathProgress());
        Assert.Equal(4, Practice.Tasks?.Count);
        // The tempo trainer is exempt because it depends on how many modules are completed, not on
        // which.
        Assert.All(
            Practice.Tasks!.Where(static task => task.cardType != "skill_tempotrainer"),
            static task => Assert.Contains(task.unlockedAt, new[] { "1", "9", "14" }));
    }

    /// <summary>It only uses what the learner knows, so it doesn't matter which modules they have completed.</summary>
    [Fact]
    public void AnyThreeModulesUnlockTheTempoTrainer()
    {
        OpenHome();
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits => visits
            .WithCollectionCompleted("module_1_1").WithCollectionCompleted("module_1_2")
            .WithCollectionCompleted("module_3_9"));
        Host.Step(5);
        var manager = PracticeSessionsManager.Instance!;
        // One choice may leave the tempo trainer out by chance, so fifty are searched together.
        var chosen = Enumerable.Range(0, 50).SelectMany(
            _ => manager.PracticeSessionTasks!.ChooseTasks(manager.GetLearnedModules(), []));
        Assert.Contains(chosen, static task => task.cardType == "skill_tempotrainer");
    }

    /// <summary>The learner may know the song's chords long before its strumming pattern.</summary>
    [Fact]
    public void ASongIsOfferedForPracticeOnceItsLessonIsReached()
    {
        OpenHome();
        SkipAsExperienced(6);
        // The songs can arrive after the other tasks, so Songs is empty at first.
        Host.StepUntil(static () => Songs().Any());
        // The list holds songs with the module that unlocks them, including those still ahead:
        // this learner is at module 6, and the second song waits for 11.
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
        // The modules were completed in standard tuning and don't count for the baritone, so its
        // practice is locked.
        Take(TuningType.Baritone);
        Assert.True(Practice.Locked);
        // Low G shares the learning path of the standard tuning, and so its practice is open
        // without further modules.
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
        // Both the chests and the practice date from yesterday, and the practice is completed, so
        // nothing of it may be kept.
        CoreModelLocator.CoreModel.Swap(model => model with
        {
            DailyChallengeData = new DailyChallengeData().WithNewChallenge(yesterday, []),
            PracticeSessionData = model.PracticeSessionData with
            {
                CurrentPracticeSession = new(yesterday, [new() { Completed = true }], yesterday, false, false),
            },
        });
        Host.Step();
        // Raised by hand to stand for a login. Only five steps follow, so the event itself has to
        // bring the new day, not the slower check of the clock.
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
        // This profile differs in both instrument and practice. A change of instrument normally
        // brings another practice, which here would overwrite the one that was loaded.
        var other = Model with
        {
            InstrumentDefinitionData = new(TuningType.Baritone),
            PracticeSessionData = Model.PracticeSessionData with { CurrentPracticeSession = today },
        };
        // An empty model in between makes the next swap look like a login.
        CoreModelLocator.CoreModel.Swap(static _ => new TirroModel());
        Host.Step(5);
        CoreModelLocator.CoreModel.Swap(_ => other);
        Host.Step(5);
        Assert.Equal(today, Practice);
    }

    [Fact]
    public void RepeatsAChordAloneBeforeItsChanges()
    {
        PracticeSession session = new()
        {
            Tasks = [new() { link = "practice/chord/6-2?chords=G,G,G&chords=C,G,Am,G" }],
        };
        // The key "chords" occurs twice in the link. Both values have to survive parsing, in their
        // order, so that the single chord comes first.
        Assert.Equal(["G,G,G", "C,G,Am,G"], Url.Parse(PracticeTaskCards.FindNextLink(session)).Query!["chords"]);
    }

    [Fact]
    public void InvalidPracticeDataIsLoggedAndLocksThePractice()
    {
        OpenHome();
        // "one" can't be read as a module number, which makes the whole list unusable.
        PracticeSessionsManager.Instance!.LoadPracticeSessionData(JsonNode.Parse("""
            [{
              "title": "Chords", "card_type": "practice", "module_number": "one", "link": "a", "tuning_type": "standard"
            }]
            """));
        // Three modules would normally unlock the practice, so the lock that follows comes from
        // the invalid data.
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
        // The text for the standard tuning is broken JSON. Its search terms fall back to defaults
        // that start with "module", while the 5 and the baritone's "low" are still read.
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
    public void TheDailyPracticeWaitsForTheSongs()
    {
        TaskCompletionSource songs = new();
        var original = Cloud.Web.Interceptor!;
        // Holds back requests for songs until the test releases them and passes others straight
        // on. It has to be in place before Open, which starts the loading.
        Cloud.Web.Interceptor = async request =>
        {
            if (request.RequestUri?.AbsolutePath.StartsWith("/songs/") == true)
                await songs.Task;
            return await original(request);
        };
        Open();
        // OpenHome can't be used here: it waits for tasks, which can't exist before the songs are
        // released.
        Host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Step(30);
        Assert.Null(Practice.Tasks);
        // Home doesn't offer the tasks of yesterday until then.
        var today = Host.Stage.Clock.LocalNow.DateTime;
        // Puts an old practice in place, to show that its task isn't offered while today's can't
        // be created yet.
        CoreModelLocator.CoreModel.CursorPracticeSessionData().CursorCurrentPracticeSession().Swap(
            _ => new(today.AddDays(-1), [new() { link = "tune/" }], default, false, false));
        Host.Step(30);
        Assert.Null(Host.Stage.Scenes.Find("Practise"));
        songs.SetResult();
        Host.StepUntil(() => Practice.Timestamp.Date == today.Date);
    }
}
