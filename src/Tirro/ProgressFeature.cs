using Modules.Init;
using Tirro.Challenge;
using Tirro.DailyPractice;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Streak;

namespace Tirro;

/// <summary>Creates the managers of the learner's progress (path, levels, streak, daily practice and challenge), and
/// connects their events.</summary>
internal static class ProgressFeature
{
    private const string DailyGoalToastType = "dailygoaltrack";

    /// <summary>The time that a lesson takes on average.</summary>
    private const int SecondsPerLesson = 120;

    public static Feature Create(Configuration configuration) => new()
    {
        Routes = [new("lesson", () => new WrappedUrlRouter
        {
            Assets = configuration.Content.ContentAssets,
            OnUnwrapRouter = new LessonPageRouter(), CompleteUrl = AddPathParameters,
        })],
        PersistentObjects = [() => BuildManagers(configuration), ProgressionToast.Build],
    };

    private static SceneObject BuildManagers(Configuration configuration)
    {
        var assets = configuration.Content.ContentAssets;
        StreakManager streaks = new() { ShowToastMessage = { ShowToast } };
        PracticeSessionsManager sessions = new() { OnPracticeSessionCompleted = { ShowToast } };
        ActivityDataManager path = new() { PageAssets = assets, PracticeSessionsManager = sessions };
        ContentVisitStateController visits = new()
        {
            OnPracticeSessionTaskCompleted = { sessions.CompletePracticeSessionTask },
            OnShowModuleCompletedPopup = { ModuleCompletedPopup.OpenModuleCompletedPopup },
        };
        DailyChallengeManager challenge = new()
        {
            PageAssets = assets, LoadContent = () => path.DataLoaded,
            ChallengeGenerator = new DailyChallengeGenerator((type, target) => type switch
            {
                ChallengeType.CompleteNextLessons => path.CountUncompletedLessons() >= target,
                // Otherwise the learner would have to repeat lessons.
                ChallengeType.SpendTimeLearning => path.CountUncompletedLessons() >= target / SecondsPerLesson,
                ChallengeType.CompleteQuizzes => QuizChords.KnownCount >= QuizChords.MinChords,
                // Both need a few chords, so they come with the daily practice.
                ChallengeType.JamAlongToJamTrack or ChallengeType.PlaySongFromFeaturedCollection =>
                    sessions.GetPracticeSessionsUnlocked(path.ContentVisitData.Value),
                _ => true,
            }),
        };
        ActivityTimeTracker timeTracker = new();
        GenericActivityTimer activityTimer = new();
        UnseenModuleCompletion unseenCompletion = new(assets, visits);
        ProgressionManager levels = new() { PageAssets = assets };
        ConnectEvents(streaks, levels, path, visits, challenge, sessions);
        ProgressionAnalytics.Subscribe(levels);
        StreakAnalytics.Subscribe(streaks);
        PracticeSessionAnalytics.Subscribe(sessions);
        DailyChallengeAnalytics.Subscribe(challenge);
        LessonAnalytics.Subscribe(visits);
        RouterSingleton.ReadyPromise.Then(router =>
        {
            router.OnUrlOpened.AddListener(NoticeQueue.OnPageOpened);
            router.OnUrlOpened.AddListener(visits.OnNavigateToUrl);
            router.OnUrlOpened.AddListener(LessonAnalytics.OnNavigateToUrl);
            router.OnUrlOpened.AddListener(activityTimer.OnPageOpened);
            router.OnUrlOpened.AddListener(challenge.OnPageOpened);
            router.OnUrlOpened.AddListener(unseenCompletion.OnPageOpened);
            router.OnUrlOpened.AddListener(DTuningNotice.OnPageOpened);
            // After a log-in, the tasks may be those of an earlier day. A guest has none yet.
            if (TirroLogic.Instance is { } logic)
            {
                logic.ProfileLoaded.AddListener(RenewTasks);
                logic.Sync.GuestStarted += RenewTasks;
            }
        });
        return new("Progress")
        {
            new SceneObject("Levels") { levels },
            new SceneObject("Practice") { sessions },
            new SceneObject("Path") { path },
            new SceneObject("Visits") { visits },
            new SceneObject("Challenge") { challenge },
            new SceneObject("Time")
            {
                timeTracker, activityTimer,
                new DayChangeMonitor(() =>
                {
                    timeTracker.ResetDailyTimes();
                    RenewTasks();
                    // An activity that continues over midnight counts for the new day from here on.
                    activityTimer.StartTracking();
                }),
            },
            new SceneObject("Streaks") { new HideStreaksExperiment(), streaks },
            new SceneObject("Reminders") { new PracticeReminders() },
        };

        void RenewTasks()
        {
            sessions.CheckExistingPracticeSession();
            challenge.CheckAndGenerateNewChallenge();
        }
    }

    /// <summary>Connects the events of each manager to the others that react to them.</summary>
    private static void ConnectEvents(
        StreakManager streaks, ProgressionManager levels, ActivityDataManager path, ContentVisitStateController visits,
        DailyChallengeManager challenge, PracticeSessionsManager sessions)
    {
        ChallengeProgressTracker challengeProgress = new(challenge);
        var activities = ActivityEvents.Current;
        activities.FindLesson = path.GetNode;
        activities.Finished.AddListener(streaks.OnStreakItemCompleted);
        activities.Finished.AddListener(challengeProgress.OnActivityFinished);
        activities.Finished.AddListener(sessions.OnActivityFinished);
        // Must be the last listener, since the others check whether the lesson was already completed.
        activities.Finished.AddListener(activity => visits.OnCompleteContent(activity.Url));
        activities.Skipped.AddListener(visits.OnCompleteContent);
        activities.Recorded.AddListener(levels.GainProgress);
        // Recorded in the same batch as the module's completion, so that neither is lost if the program is killed.
        visits.OnCollectionCompleted.AddListener(module =>
        {
            // Recorded for the module, not for the open page, so that it counts once if two devices record it.
            foreach (var reward in path.GetRewards(module))
                streaks.OnProgressionItemCompleted($"{reward}", $"learn/{module}.json");
        });

        levels.OnXpEarned.AddListener(challengeProgress.OnXpEarned);
        levels.OnLevelReached.AddListener(challengeProgress.OnLevelReached);
        sessions.OnPathChanged.AddListener(challenge.ReplaceImpossibleObjectives);
        sessions.OnPracticeSessionCompletedProgression.AddListener(challengeProgress.OnPracticeSessionCompleted);
        sessions.OnPracticeSessionCompletedProgression.AddListener(
            () => streaks.OnProgressionItemCompleted(nameof(ProgressionSubtype.DailyPractice)));
        challenge.OnRewarded.AddListener(streaks.OnProgressionItemCompleted);
        challenge.OnPopupShown.AddListener(isShown =>
        {
            if (isShown)
                levels.SetToastHidden();
            else
                levels.SetToastVisible();
        });
    }

    /// <summary>Adds the lesson's position on the path to a URL that has only its name, as in links and messages.
    /// Without it, the lesson wouldn't count on the path.</summary>
    private static string AddPathParameters(string url, JsonNode lesson)
    {
        if (!lesson.Has("lesson_number")
            || ActivityUrl.Parse(url) is not { IsLesson: false, IsPracticeTask: false, Collection: null })
        {
            return url;
        }

        var name = url.Split('?')[0].TrimEnd('/');
        var pathUrl = LearnCardRenderer.LinkOf(new(name), lesson);
        var completeUrl = RouterSingleton.ReplaceUrlParameters(
            pathUrl, RouterSingleton.GetUrlParameters(url).Concat(RouterSingleton.GetUrlParameters(pathUrl)));
        if (RouterSingleton.CurrentUrl == url)
            RouterSingleton.ReplaceCurrentUrl(completeUrl, route: false);
        return completeUrl;
    }

    /// <summary>Queues a message without its tags, which toasts don't support. A message about the daily goal is
    /// dropped if the count has changed before it is shown.</summary>
    private static void ShowToast(string text, string type)
    {
        var countAtStart = CountActivitiesToday();
        NoticeQueue.ShowMessage(
            text.Replace("<b>", "").Replace("</b>", ""), type switch
            {
                "streaktrack" => "flame",
                DailyGoalToastType => "clock",
                _ => "check",
            },
            () => type != DailyGoalToastType || CountActivitiesToday() == countAtStart);

        static int CountActivitiesToday() =>
            Progression.GetProgressionEventsForToday(Progression.ProgressionData.Value.ProgressionEvents);
    }

    /// <summary>Routes from a lesson's URL to the page of the lesson, as part of the same navigation.</summary>
    private sealed class LessonPageRouter : RouterComponent
    {
        public override Promise Route(string uri, string? path) =>
            RouterSingleton.ReadyPromise.Then(router => router.InternalRouter.Route(uri, null));
    }
}
