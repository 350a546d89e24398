/*
 * Checks what outlives the end of the program by running it several times over the same folder.
 * Each test passes its deeds to RunProgram, which builds a host and a cloud on _folder, starts the
 * program, waits until the home page is settled, runs the deeds, shuts down and returns the last
 * model. A later call finds only what the earlier one saved, so the order of the calls is the
 * story of the test. Assertions run either inside the action, while the program is alive, or on
 * the returned model.
 */
using Backend;
using Modules.Init;
using Tirro.Accounts;
using Tirro.Challenge;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Streak;

namespace Learning.Tests;

/// <summary>A learner who closes the program and starts it again.</summary>
public sealed class RestartTests : IDisposable
{
    /// <summary>
    /// Every run of a test stores its data below this folder. xUnit creates a new instance of the
    /// class for each test case, so no case sees the progress of another.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("learner-").FullName;

    /// <summary>
    /// Runs after the test, when RunProgram has already disposed its hosts and clouds, so that none
    /// of them still works in the folder.
    /// </summary>
    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void ProgressIsKeptAfterARestart()
    {
        // The run makes one change of each kind that is compared below: a lesson, a song, a goal,
        // a reminder and a diploma. The closing frames give the program time to react before the
        // model is read.
        var before = RunProgram(static host =>
        {
            Progression.Complete("lesson/3-6?collection=module_1_3&lesson_number=6&module_number=3");
            Progression.Complete("karaoke/101/player/");
            Progression.ProgressionData.CursorSelectedTasksPerDay().Reset(3);
            CoreModelLocator.CoreModel.CursorNotificationData()
                .Reset(new() { ReminderDays = [true, false], ReminderTime = 8 });
            // The name mixes accents, an emoji and quotation marks, so it comes back unchanged
            // only if both encoding and escaping work when it is stored.
            Progression.GainDiploma(new() { diplomaId = "basics", claimedUserName = "Zoë 🎸 \"Żółć\"" });
            host.Step(30);
        });
        var after = RunProgram(static host => host.Step(30));
        // Without this check, two empty models would pass the comparisons that follow.
        Assert.NotEmpty(before.ProgressionData.ProgressionEvents);
        Assert.Equal(Events(before), Events(after));
        Assert.Equal(before.ProgressionData.CategoryLevelData, after.ProgressionData.CategoryLevelData);
        Assert.Equal(before.ContentVisits.CollectionLessonsCompleted, after.ContentVisits.CollectionLessonsCompleted);
        Assert.Equal(before.DailyChallengeData.Objectives, after.DailyChallengeData.Objectives);
        Assert.Equal(3, after.ProgressionData.SelectedTasksPerDay);
        Assert.Equal((true, 8), (after.NotificationData.ReminderDays?[0], after.NotificationData.ReminderTime));
        Assert.Equal("Zoë 🎸 \"Żółć\"", after.ProgressionData.DiplomasEvents["basics"].claimedUserName);

        // Times are stored in seconds, so the order may change.
        static IEnumerable<(string Key, ProgressionSubtype Deed)> Events(TirroModel model) =>
            model.ProgressionData.ProgressionEvents
                .Select(static done => (done.Key, done.Value.progressionSubtype)).Order();
    }

    [Fact]
    public void ClosingTheProgramAtTheEndScreenCompletesTheLesson()
    {
        // The query names the collection and the lesson that the last assertion looks up:
        // module_1_1 and 2.
        const string lesson = "lesson/1-2?collection=module_1_1&lesson_number=2&module_number=1";
        RunProgram(static host =>
        {
            // Progression.Complete is only handed over here and not called by the test. The lesson
            // can therefore be completed only by the end screen or by quitting while it is open.
            StreakManager.ShowEndScreenPopup(new(), lesson, Progression.Complete).LogErrors();
            host.Step(60);
            host.Quit();
        });
        var after = RunProgram(static host => host.Step(30));
        Assert.True(after.ContentVisits.HasLessonCompleted("module_1_1", 2));
    }

    [Fact]
    public void AStreakIsCelebratedOnceDespiteRestarts()
    {
        // Four runs follow one streak: the first song, a second song whose popup is held back, the
        // popup after the restart, and a further song that must not bring it again.
        RunProgram(static host =>
        {
            Progression.Complete("karaoke/101/player/");
            host.Step(30);
        });
        var second = RunProgram(static host =>
        {
            // The popups wait until the page is left.
            NoticeQueue.OnPageOpened("karaoke/102/player/");
            Progression.Complete("karaoke/102/player/");
            host.Step(60);
            Assert.Null(host.Stage.Scenes.Find("See my streak"));
            host.Quit();
        });
        // The streak is already recorded although its popup was not seen. The third run must
        // therefore show the popup from what was saved, not because a new deed sets it off.
        Assert.Contains(second.ProgressionData.ProgressionEvents.Values,
            static done => done.progressionSubtype == ProgressionSubtype.ActivateStreak);
        RunProgram(static host => host.WaitFor("See my streak"));
        RunProgram(static host =>
        {
            Progression.Complete("karaoke/103/player/");
            host.Step(120);
            Assert.Null(host.Stage.Scenes.Find("See my streak"));
        });
    }

    [Fact]
    public void PendingPopupsWaitWhileALinkOpensALesson()
    {
        // The opened page holds the popups back until the program quits, so they are still pending
        // at the next start.
        RunProgram(static host =>
        {
            NoticeQueue.OnPageOpened("karaoke/101/player/");
            Progression.Complete("karaoke/101/player/");
            Progression.Complete("karaoke/102/player/");
            host.Step(60);
            host.Quit();
        });
        RunProgram(
            static host =>
            {
                // Gives a popup ample time to appear, as its absence right after the start would
                // prove little. Going back then leaves the linked lesson, and the popup has to
                // follow.
                host.Step(120);
                Assert.False(PopupManager.Instance!.IsPopupOpen);
                RouterSingleton.GoBack();
                host.WaitFor("See my streak");
            },
            link: "tirro://lesson/1-4");
    }

    [Fact]
    public void ObjectivesOfTwoDevicesAreMergedIntoThree()
    {
        RunProgram(static host =>
        {
            // The day's own objectives have to exist first, since the second device's are made
            // from them.
            host.StepUntil(static () => CoreModelLocator.CoreModel.Value.DailyChallengeData.Objectives.Count == 3);
            // The copies get the progress 0, 1 and 2 in the order of the originals. Bronze is then
            // a tie at 0 and keeps its own objective, while silver with 1 and gold with 2 go to
            // the copies, which gives false, true, true below.
            CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(static today => today.WithObjectives(
            [
                .. today.Objectives,
                .. today.Objectives.Select(static (task, i) => (task with { Id = $"other {i}" }).WithProgress(i)),
            ]));
            host.Step(30);
        });
        // Of two equally advanced objectives, the first is kept.
        var tasks = RunProgram(static host => host.Step(30)).DailyChallengeData.Objectives;
        Assert.Equal([ChallengeTier.Bronze, ChallengeTier.Silver, ChallengeTier.Gold], tasks.Select(t => t.Tier));
        Assert.Equal([false, true, true], tasks.Select(static task => task.Id.StartsWith("other")));
    }

    [Fact]
    public void ASongStaysCompletedUnderEveryAddress()
    {
        RunProgram(static host =>
        {
            // The same song is visited by its plain address and completed by one with a query, so
            // the two have to be treated as one. The visit without a closing slash comes after the
            // completion and must not turn it back into a mere visit.
            const string address = "karaoke/101/player/?index=2&mode=play_all&playlist=mine";
            ContentVisitStateController.Instance!.OnNavigateToUrl("karaoke/101/player/");
            host.Step(5);
            ContentVisitStateController.Instance.OnNavigateToUrl(address);
            ContentVisitStateController.Instance.OnCompleteContent(address);
            host.Step(5);
            // The address as the song's tabs write it.
            ContentVisitStateController.Instance.OnNavigateToUrl("karaoke/101/player");
            // The format of former versions.
            CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits => visits with
            {
                ContentVisitState = visits.ContentVisitState.Assoc("karaoke/102/player//0", ContentState.Visited)
                    .Assoc("karaoke/102/player//4", ContentState.Completed)
                    .Assoc("karaoke/103/player", ContentState.Completed),
            });
            host.Step(30);
        });
        // The first pass reads the old keys, the second reads what the first has saved, so a
        // conversion that loses something on saving shows up too.
        for (var start = 0; start < 2; start++)
        {
            var visits = RunProgram(static host => host.Step(30)).ContentVisits;
            Assert.Equal(
                [ContentState.Completed, ContentState.Completed, ContentState.Completed],
                new[] { "101", "102", "103" }.Select(visits.GetSongVisitState));
        }
    }

    /// <summary>
    /// The timer runs for about 65 seconds. Quitting may lose one of them, hence 64; ending without
    /// quitting may lose what was counted since the last save, up to 20 seconds, hence 45. The
    /// upper bound of 66 catches time that is counted twice.
    /// </summary>
    [Theory]
    [InlineData(true, 64)]
    [InlineData(false, 45)]
    public void PracticeTimeIsSavedWhenTheProgramEnds(
        bool isClosed, int least)
    {
        RunProgram(host =>
        {
            // A single objective replaces the generated ones, so the result can be read at index
            // 0. Its target of 300 is out of reach, so completing it can't cut the count short.
            CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(static today => today with
            {
                Objectives = [new() { Id = "strum", Type = ChallengeType.SpendTimeStrumming, TargetValue = 300 }],
            });
            ActivityTimeTracker.Instance!.Object.GetOrAdd<GenericActivityTimer>().OnPageOpened("strum/island");
            // 60 frames for each of 65 seconds.
            host.Step(60 * 65);
            if (isClosed)
                host.Quit();
        });
        Assert.InRange(
            RunProgram(static host => host.Step(30)).DailyChallengeData.Objectives[0].CurrentProgress, least, 66);
    }

    /// <summary>The last learner has logged out without a network, and somebody has played since.</summary>
    [Fact]
    public void AGuestGoesOnWithoutANetwork()
    {
        // The account is created while connected, because signing up needs the cloud. Logging out
        // and playing happen after the connection is gone, so the song belongs to a guest whom the
        // cloud doesn't know yet.
        RunProgram(static host =>
        {
            var cloud = ServiceManager.GetInstance<Cloud>()!;
            var controller = AuthenticationController.Instance;
            host.Wait(controller.SignUpAsync("noa@example.org", "four strings"));
            cloud.SimulatesOffline = true;
            host.StepUntil(() => !cloud.IsConnected);
            host.Wait(controller.LogOutAsync());
            host.Step(30);
            Progression.Complete("karaoke/101/player/");
            host.Step(30);
        });
        var model = RunProgram(
            static host =>
            {
                // Makes sure that the events found below come from this computer and not from a
                // profile the cloud has delivered.
                Assert.False(CoreModelLocator.CoreModel.Value.ProfileLoaded);
                host.StepUntil(static () => PendingLoadCounter.SpinCount.Value == 0);
                Assert.NotEmpty(CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents);
                Progression.Complete("karaoke/102/player/");
                host.Step(30);
                // Once the network is back a profile is loaded, and it must be joined with the
                // guest's two songs instead of replacing them.
                ServiceManager.GetInstance<Cloud>()!.SimulatesOffline = false;
                host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
            },
            isOffline: true);
        // Other deeds may be recorded along with a song, so only song plays are compared, and they
        // are sorted because the map promises no order.
        Assert.Equal(
            ["karaoke/101/player/", "karaoke/102/player/"],
            model.ProgressionData.ProgressionEvents.Values
                .Where(static done => done.progressionSubtype == ProgressionSubtype.SongPlay)
                .Select(static done => done.id).Order());
    }

    /// <summary>
    /// Starts the program on the shared folder, runs the action once the home page is ready, ends
    /// the program and returns its last model. With isOffline the cloud is cut off before the
    /// start, and the wait for a profile is dropped because none can arrive. Exceptions collected
    /// by the host fail the test, even when the action itself went well.
    /// </summary>
    private TirroModel RunProgram(Action<HeadlessHost> action, string link = "", bool isOffline = false)
    {
        using HeadlessHost host = new(
            program: new("Test", "example.test") { Folders = Folders.CreateBelow(_folder), LaunchLink = link });
        using Cloud cloud =
            new(new(Path.Combine(_folder, "cloud.db"), _folder) { ContentFolder = host.Folders.Content });
        // Has to come before the connection is cut and before the program starts, so that the
        // program finds the value when it first asks.
        if (!isOffline)
            host.Wait(cloud.Configuration.PublishAsync("t3_template_onboarding_rc", ""));
        cloud.SimulatesOffline = isOffline;
        // Waits for a connection when online and for its loss when offline, as the switch doesn't
        // act at once.
        host.WaitUntil(() => cloud.IsConnected != isOffline);
        Startup.Begin(host.Stage, cloud);
        ApplicationTest.WaitForOptions(host);
        // An action that ran earlier could have its changes overwritten by objectives or a profile
        // still on their way. The bookmark is expected to end in the home page even when a link
        // has opened another page.
        host.StepUntil(() =>
            DailyChallengeManager.Instance?.GetChallengeObservable() is { Value.ShouldGenerateNew: false }
            && ProgressionManager.Instance?.ProgressionMetaData is not null
            && (CoreModelLocator.CoreModel.Value.ProfileLoaded || isOffline)
            && RouterSingleton.Bookmark is [.., "home/"] && !RouterSingleton.LatestNavigation.IsPending);
        host.Step(30);
        action(host);
        // Read before the stage is disposed, since the model belongs to the running program and
        // the next run puts its own in the same place.
        var model = CoreModelLocator.CoreModel.Value;
        // Asks the cloud and not isOffline, because an action may have cut or restored the
        // connection meanwhile.
        if (cloud.SimulatesOffline)
        {
            // Calls that fail have to do so before the end.
            host.Wait(cloud.SettleAsync());
            host.StepWithoutDrawing();
        }

        // Disposed here, ahead of the host, so that exceptions thrown while shutting down are
        // among those checked next.
        host.Stage.Dispose();
        Assert.Empty(host.DrainExceptions());
        return model;
    }
}
