/*
 * Completes activities in the running program and checks the events, experience, messages and
 * popups that follow from them. Most tests start with OpenHome, pass addresses to Complete and
 * then read RecordedSubtypes, which lists the events of the shared core model in order. The song
 * lesson test goes through the real player instead. Tests that depend on the date set the clock
 * before the program opens and move it on later. Learners are exchanged by swapping whole
 * snapshots of the model.
 */
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Shell;
using Tirro.Streak;
using static Tirro.Model.ProgressionSubtype;

namespace Learning.Tests;

/// <summary>What is recorded when the learner finishes an activity.</summary>
public sealed class FinishedActivityTests : ApplicationTest
{
    private const string SongLesson = "lesson/5-5?collection=module_2_5&lesson_number=5&module_number=5";

    private static TirroModel Model => CoreModelLocator.CoreModel.Value;

    /// <summary>
    /// Keys are compared as numbers, since as text "10" would come before "9". A key that is not a
    /// number makes the query throw.
    /// </summary>
    private static IEnumerable<ProgressionSubtype> RecordedSubtypes =>
        Model.ProgressionData.ProgressionEvents.OrderBy(static done => long.Parse(done.Key))
            .Select(static done => done.Value.progressionSubtype);

    /// <summary>
    /// Null until the song's scene exists, so the waiting conditions match it with a pattern and
    /// simply stay false until then.
    /// </summary>
    private ITransportControl? Song => Host.Stage.Scenes.Find<TirrookeViewContent>()?.TransportControl;

    /// <summary>
    /// Returns once the activity nodes, the progression data and the profile are all loaded, so
    /// that no test completes an activity against half-loaded data.
    /// </summary>
    private void OpenHome()
    {
        Open();
        Host.StepUntil(() => ActivityDataManager.Instance?.ActivityNodes is not null
            && ProgressionManager.Instance?.ProgressionMetaData is not null && Model.ProfileLoaded);
        Host.Step(5);
    }

    /// <summary>
    /// Reports the activity as finished without playing it. The steps give the program time to
    /// react before the caller checks the model.
    /// </summary>
    private void Complete(string address)
    {
        Progression.Complete(address);
        Host.Step(5);
    }

    [Fact]
    public void PlayingASongLessonRecordsTheLessonAndTheSong()
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        OpenHome();
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        // Leaves a single objective with a target of 1, so that this one song completes the whole
        // daily challenge, which is awaited further down.
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(static today => today.WithObjectives(
        [
            new() { Id = "featured", Type = ChallengeType.PlaySongFromFeaturedCollection, TargetValue = 1 },
        ]));
        RouterSingleton.PushUrl("play/");
        Host.Step(30);
        RouterSingleton.PushUrl(SongLesson);
        // The player has to finish loading before "Play" is clicked, and the song has to be
        // running before it is skimmed.
        Host.StepUntil(() => Song is { IsLoading: false });
        Host.Step(20);
        Host.Click("Play");
        Host.StepUntil(() => Song is { Transporting: true });
        Host.SkimSong();
        Host.Step(60);
        // The song counts before the question is answered.
        Assert.Contains(SongPlay, RecordedSubtypes);
        Host.Click("Nailed it, start to finish");
        Host.Step(60);

        Assert.Equal([Lesson, SongPlay, FirstSongOfDay], RecordedSubtypes);
        Host.WaitUntil(static () => Model.DailyChallengeData.IsCompleted);
        Assert.True(Model.ContentVisits.HasLessonCompleted("module_2_5", 5));
        Assert.Equal(30, Model.ProgressionData.CategoryLevelData.SongsXp);
        // Three events were recorded, but they stem from one activity, so the day's count is 1 and
        // not 3.
        Assert.Equal(1, Progression.GetProgressionEventsForToday(Model.ProgressionData.ProgressionEvents));
        // The button says "Back to the lessons", wherever the lesson was opened.
        Host.Click("Leave");
        Host.Step(60);
        // The latest address comes first. The lesson was opened from play/, yet leaving it puts
        // learn/ on top, and the lesson itself is not kept.
        Assert.Equal(["learn/", "play/", "home/"], RouterSingleton.Bookmark);
    }

    [Fact]
    public void EachGainOfASongLessonIsShown()
    {
        OpenHome();
        List<ProgressionUpdate> gains = [];
        ProgressionManager.Instance!.OnProgressionUpdated.AddListener(gains.Add);
        Complete(SongLesson);
        // Sorting the pairs by category makes the check independent of the order in which the two
        // updates arrive.
        Assert.Equal(
            [(ProgressionCategory.Routine, 10), (ProgressionCategory.Songs, 30)],
            gains.Select(static gain => (gain.Category, gain.After.Xp)).Order());
    }

    [Fact]
    public void RecordsTheFirstActivityOfEachDay()
    {
        // Ten minutes before midnight, so that the 20 minutes added below lead to 00:10 on the
        // next day.
        Host.Time.Start = new(2026, 3, 3, 23, 50, 0, TimeSpan.Zero);
        OpenHome();
        Complete("tune/");
        Complete("tune/");
        Complete("karaoke/101/player/");
        Complete("karaoke/101/player/");
        // The second tuning adds nothing, while the second song adds another SongPlay but no
        // FirstSongOfDay. Events for the completed day and the streak are filtered out because
        // they are not what is tested here.
        Assert.Equal([FirstTuningOfDay, SongPlay, FirstSongOfDay, SongPlay],
            RecordedSubtypes.Where(static subtype => subtype is not (DayComplete or ActivateStreak)));
        Host.Time.Start += TimeSpan.FromMinutes(20);
        // Yesterday's full chests are opened first.
        Host.Step(5);
        Complete("karaoke/102/player/");
        // FirstSongOfDay appears again because the date has changed since the last song.
        Assert.Equal([SongPlay, FirstSongOfDay], RecordedSubtypes.TakeLast(2));
        Complete("karaoke/102/strum/");
        Assert.Contains(StrumPractice, RecordedSubtypes);
    }

    [Fact]
    public void ReportsTheDailyGoalOncePerDay()
    {
        // A Saturday, so that a new week begins on the next day.
        Host.Time.Start = new(2026, 3, 7, 10, 0, 0, TimeSpan.Zero);
        // Published before the program opens, so that the setting is already there when the first
        // activity is completed.
        Wait(Cloud.Configuration.PublishAsync("t3_use_toasts_with_progression", "true"));
        OpenHome();
        List<string> messages = [];
        StreakManager.Instance!.ShowToastMessage.AddListener((text, _) => messages.Add(text));
        // Of the three activities of a day, the first gives "1/2", the second reaches the goal and
        // announces the streak, and the third must stay silent. Saturday and Sunday belong to
        // different weeks, so the streak grows from 1 to 2 weeks.
        for (var day = 0; day < 2; day++)
        {
            foreach (var activity in new[] { "tune/", "practice/chord/?chords=C", "karaoke/101/player/" })
                Complete(activity);
            Host.Time.Start += TimeSpan.FromDays(1);
        }

        Assert.Equal(
        [
            "1/2 of the Daily goal complete!", "<b>You're on a 1-week streak!</b> Nice!",
            "1/2 of the Daily goal complete!", "<b>You're on a 2-week streak!</b> Nice!",
        ], messages);
    }

    /// <summary>
    /// After one song "1/2" is still true and is shown once the popups are gone. After two songs
    /// the goal is reached, so the waiting message no longer holds and must not appear.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void AnOutdatedMessageIsDroppedAfterASong(int songs, bool isShown)
    {
        OpenHome();
        for (var song = 0; song < songs; song++)
        {
            RouterSingleton.PushUrl($"karaoke/{101 + song}/player/");
            Host.Step(5);
            Complete($"karaoke/{101 + song}/player/");
        }

        RouterSingleton.PushUrl("home/");
        // Gives waiting popups three chances to open and closes them with Escape, since the
        // message is looked for only after them.
        for (var popup = 0; popup < 3; popup++)
        {
            Host.Step(60);
            Host.PressKey(Key.Escape);
        }

        Host.Step(60);
        Assert.Equal(isShown, Host.Stage.Scenes.FindAll<TextLabel>().Any(
            static label => label.Text == "1/2 of the Daily goal complete!"));
    }

    /// <summary>
    /// The daily goal is celebrated on the same day, but not one day later. The streak started on
    /// Sunday, March 8: six days later is Saturday of the same week, seven days later is the Sunday
    /// that begins the next one.
    /// </summary>
    [Theory]
    [InlineData(false, 0, "Daily goal")]
    [InlineData(false, 1, null)]
    [InlineData(true, 6, "Streak")]
    [InlineData(true, 7, null)]
    public void TheGoalIsCelebratedOnItsDayAndTheStreakInItsWeek(bool isStreak, int daysLater, string? popup)
    {
        // A Sunday evening, at the beginning of a week.
        Host.Time.Start = new(2026, 3, 8, 20, 0, 0, TimeSpan.Zero);
        OpenHome();
        // The celebration is triggered on the player's page and has to wait there. The clock moves
        // on during the wait, and going back gives the popup its chance to open.
        RouterSingleton.PushUrl("karaoke/101/player/");
        Host.Step(5);
        if (isStreak)
            StreakManager.OnStreakContinuedPrefab();
        else
            StreakManager.OnDailyGoalContinued();
        Host.Time.Start += TimeSpan.FromDays(daysLater);
        RouterSingleton.GoBack();
        Host.Step(90);
        Assert.Equal(popup, PopupManager.Instance!.AnswerablePopup?.Name);
    }

    [Fact]
    public void LoggingInDoesNotAnnounceEarlierActivities()
    {
        OpenHome();
        // The model is a record that is replaced and not changed, so this snapshot keeps the state
        // before the tuning and can be swapped in again later.
        var newcomer = Model;
        // With a second one the goal would be reached, which is never announced again.
        Complete("tune/");
        var known = Model;
        List<string> messages = [];
        // Listening starts after the tuning, so its own message is not collected.
        StreakManager.Instance!.ShowToastMessage.AddListener((text, _) => messages.Add(text));
        // Imitates a login: an empty learner, the same one while the profile loads, then the
        // learner with one activity. The step from none to one looks like fresh progress, but must
        // not be announced.
        foreach (var learner in new[] { newcomer, newcomer with { ProfileLoaded = false }, known })
        {
            CoreModelLocator.CoreModel.Swap(_ => learner);
            Host.Step(5);
        }

        Assert.Empty(messages);
    }

    [Fact]
    public void LoggingOutDiscardsThePopupsOfTheFormerLearner()
    {
        OpenHome();
        // The snapshot is swapped in again as the next learner, so it is taken only once the
        // number of daily tasks has been set.
        Host.StepUntil(static () => Model.ProgressionData.SelectedTasksPerDay > 0);
        var next = Model;
        // Tells the queue that a player is open, which holds back the three popups requested next:
        // the streak, the completed module and the workflow's template.
        NoticeQueue.OnPageOpened("karaoke/101/player/");
        StreakManager.OnStreakContinuedPrefab();
        ModuleCompletedPopup.OpenModuleCompletedPopup(
            JsonNode.Parse("""{ "title": "Module 1", "continue_link": "learn/" }"""));
        var workflows = TirroLogic.Instance!.WorkflowEffects!;
        workflows.AssetProvider.Text("IAM/ModalWithButton.xml").Then(xml =>
            workflows.ShowTemplate("IAM/ModalWithButton", new Dictionary<string, string>(), xml, "test"));
        Host.Step(30);
        // A profile that is not loaded, followed by a loaded one, stands for logging out and in
        // again. The data is otherwise the same, so the change of ProfileLoaded alone must empty
        // the queue.
        foreach (var learner in new[] { next with { ProfileLoaded = false }, next })
        {
            CoreModelLocator.CoreModel.Swap(_ => learner);
            Host.Step(5);
        }

        // On the home page waiting popups may open, so one that had survived the logout would show
        // up now.
        NoticeQueue.OnPageOpened("home/");
        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    /// <summary>Also covers links that contain only the name of the lesson.</summary>
    [Fact]
    public void APopupWaitsWhileALinkOpensALesson()
    {
        OpenHome();
        StreakManager.OnStreakContinuedPrefab();
        Host.WaitFor("See my streak");
        Host.OpenLink("tirro://lesson/1-5");
        // The link names only "1-5". The program turns it into the full address with collection
        // and lesson number, which Complete needs below to record lesson 5 of module_1_1.
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.Contains("lesson_number"));
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("See my streak"));
        Complete(RouterSingleton.CurrentUrl);
        Assert.True(Model.ContentVisits.HasLessonCompleted("module_1_1", 5));
        RouterSingleton.GoBack();
        // The popup was set aside and not answered, so it must return when the lesson is left.
        Host.WaitFor("See my streak");
    }

    [Theory]
    [InlineData(5, 0)]
    [InlineData(20, 1)]
    public void GreetsTheLearnerAfterALongAbsence(int daysAway, int greetings)
    {
        Open();
        // Dates an event back instead of moving the clock. An absence of 5 days brings no
        // greeting, one of 20 days exactly one.
        Progression.Progress(new()
        {
            streakItem = true, Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime.AddDays(-daysAway),
        });
        Host.Step(120);
        Assert.Equal(greetings, Host.Stage.Scenes.FindAll<TextLabel>().Count(static l => l.Text == "Good to see you"));
    }

    [Fact]
    public void ARepeatedLessonIsRecordedOnlyAsALesson()
    {
        OpenHome();
        const string quiz = "lesson/3-6?collection=module_1_3&lesson_number=6&module_number=3";
        Complete(quiz);
        Complete(quiz);
        // The first run gives Lesson and ChordQuiz, the second only Lesson.
        Assert.Equal([Lesson, ChordQuiz, Lesson],
            RecordedSubtypes.Where(static subtype => subtype is not (DayComplete or ActivateStreak)));
    }

    [Fact]
    public void ARepeatedSongLessonCountsAsASongOnly()
    {
        OpenHome();
        // This first run comes before the objectives are set, so that they see nothing but the
        // repetition.
        Complete(SongLesson);
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(static today => today.WithObjectives(
        [
            new() { Id = "song", Type = ChallengeType.PlaySongs, TargetValue = 2 },
            new() { Id = "lesson", Type = ChallengeType.CompleteNextLessons, TargetValue = 2 },
        ]));
        Host.Step();
        Complete(SongLesson);
        // The repeated song moves the first objective to 1 of 2. The lesson is not new any more,
        // so the second stays at 0.
        Assert.Equal([1, 0], Model.DailyChallengeData.Objectives.Select(static step => step.CurrentProgress));
    }

    /// <summary>
    /// All three are the first lesson of their module, so the subtype follows from the module: 1
    /// for routine, 2 for chords, 4 for strumming.
    /// </summary>
    [Theory]
    [InlineData("lesson/1-1?collection=module_1_1&lesson_number=1&module_number=1", RoutineVideoLesson)]
    [InlineData("lesson/2-1?collection=module_1_2&lesson_number=1&module_number=2", ChordVideoLesson)]
    [InlineData("lesson/4-1?collection=module_2_4&lesson_number=1&module_number=4", StrumVideoLesson)]
    public void AVideoLessonIsRecordedByItsTopic(string address, ProgressionSubtype subtype)
    {
        OpenHome();
        Complete(address);
        Assert.Equal([Lesson, subtype], RecordedSubtypes.Take(2));
    }

    [Fact]
    public void TheTuningLessonDoesNotCountAsTheDailyTuning()
    {
        OpenHome();
        Complete("lesson/1-3?collection=module_1_1&lesson_number=3&module_number=1");
        Assert.Equal([Lesson, FirstTuningOfDay], RecordedSubtypes);
        Complete("tune/");
        Complete("tune/");
        // The lesson and the first tuning make 2. It would be 1 if the lesson had used up the
        // daily tuning, and 3 if the repeated tuning counted.
        Assert.Equal(2, Progression.GetProgressionEventsForToday(Model.ProgressionData.ProgressionEvents));
    }

    [Fact]
    public void AVideoCountsOnlyAsPartOfACollection()
    {
        OpenHome();
        Complete("video/1");
        Complete("video/1?collection=strumming");
        Complete("video/1?collection=strumming&lesson_number=1");
        Complete("video/2?collection=chords");
        // Four calls leave two events. The video without a collection is not recorded, and adding
        // a lesson number to one already seen in its collection does not make it new. The chords
        // collection gives the second video its own subtype.
        Assert.Equal([ProgressionSubtype.Video, ChordVideoLesson],
            RecordedSubtypes.Where(static subtype => subtype is not (DayComplete or ActivateStreak)));
    }
}
