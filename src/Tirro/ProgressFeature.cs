using Modules.Init;
using Tirro.Browser;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>What the learner has learned, and everything that follows from it.</summary>
internal static class ProgressFeature
{
    private const string GoalProgress = "dailygoaltrack";

    public static Feature Of(Configuration configuration) => new()
    {
        Routes = [new("lesson", () => new WrappedUrlRouter
        {
            Assets = configuration.Content.ContentAssets, OnUnwrapRouter = new Onward(), Completed = WithPlaceOnPath,
        })],
        Lasting = [() => Scene(configuration), ProgressionToast.Build],
    };

    private static SceneObject Scene(Configuration configuration)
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
            ChallengeGenerator = new DailyChallengeGenerator(challenge => challenge.Type switch
            {
                ChallengeType.CompleteNextLessons => path.CountOpenLessons() >= challenge.TargetValue,
                ChallengeType.CompleteQuizzes => QuizChords.KnownCount >= QuizChords.MinChords,
                // Both want some chords.
                ChallengeType.JamAlongToJamTrack or ChallengeType.PlaySongFromFeaturedCollection =>
                    sessions.GetPracticeSessionsUnlocked(path.ContentVisitData.Value),
                _ => true,
            }),
        };
        ActivityTimeTracker time = new();
        GenericActivityTimer timer = new();
        UnseenModuleCompletion finished = new(assets, visits);
        ProgressionManager levels = new() { PageAssets = assets };
        Tie(streaks, levels, path, visits, challenge, sessions);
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
            router.OnUrlOpened.AddListener(timer.OnPageOpened);
            router.OnUrlOpened.AddListener(challenge.PageOpened);
            router.OnUrlOpened.AddListener(finished.PageOpened);
            router.OnUrlOpened.AddListener(DTuningNotice.PageOpened);
            // Whoever logs in brings the day of another device along.
            TirroLogic.Instance?.ProfileLoaded.AddListener(RenewTasks);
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
                time, timer,
                new DayChangeMonitor(() =>
                {
                    time.ResetDailyTimes();
                    RenewTasks();
                    // Whoever practises over midnight goes on in the new day.
                    timer.StartTracking();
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

    /// <summary>What one of the rooms tells, and which others hear it.</summary>
    private static void Tie(
        StreakManager streaks, ProgressionManager levels, ActivityDataManager path, ContentVisitStateController visits,
        DailyChallengeManager challenge, PracticeSessionsManager sessions)
    {
        ChallengeProgress steps = new(challenge);
        var news = ActivityEvents.Current;
        news.FindLesson = path.GetNode;
        news.Finished.AddListener(streaks.OnStreakItemCompleted);
        news.Finished.AddListener(steps.OnActivityFinished);
        news.Finished.AddListener(sessions.OnActivityFinished);
        // Last: a lesson is new until it is marked as done.
        news.Finished.AddListener(activity => visits.OnCompleteContent(activity.Url));
        news.Skipped.AddListener(visits.OnCompleteContent);
        news.Recorded.AddListener(levels.GainProgress);
        // In the same batch as the module's completion: the program may be killed at any moment.
        visits.OnCollectionCompleted.AddListener(module =>
        {
            foreach (var reward in path.GetRewards(module))
                streaks.OnProgressionItemCompleted($"{reward}");
        });

        levels.OnXpEarned.AddListener(steps.OnXpEarned);
        levels.OnLevelReached.AddListener(steps.OnLevelReached);
        sessions.OnPathChanged.AddListener(challenge.ReplaceUntouchedObjectives);
        sessions.OnPracticeSessionCompletedProgression.AddListener(steps.OnPracticeSessionCompleted);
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

    /// <summary>A link or a message may have no more than the lesson's name. With its place on the path it counts there
    /// too.</summary>
    private static string WithPlaceOnPath(string address, JsonNode lesson)
    {
        if (!lesson.Has("lesson_number")
            || ActivityAddress.Of(address) is not { IsLesson: false, IsPracticeTask: false, Collection: null })
        {
            return address;
        }

        var name = address.Split('?')[0].TrimEnd('/');
        var place = LearnCardRenderer.LinkOf(JsonNode.Object(("data_link", name)), lesson);
        var whole = RouterSingleton.ReplaceUrlParameters(
            place, RouterSingleton.GetUrlParameters(address).Concat(RouterSingleton.GetUrlParameters(place)));
        if (RouterSingleton.CurrentUrl == address)
            RouterSingleton.ReplaceCurrentUrl(whole, route: false);
        return whole;
    }

    /// <summary>Toasts show all words alike, and a tag as text. Whoever goes from one song to the next has done more by
    /// the time that they may be told.</summary>
    private static void ShowToast(string text, string type)
    {
        var done = DoneToday();
        NoticeQueue.ShowMessage(
            text.Replace("<b>", "").Replace("</b>", ""), type switch
            {
                "streaktrack" => "flame",
                GoalProgress => "clock",
                _ => "check",
            },
            () => type != GoalProgress || DoneToday() == done);

        static int DoneToday() =>
            Progression.GetProgressionEventsForToday(Progression.ProgressionData.Value.ProgressionEvents);
    }

    /// <summary>From a lesson's address on to the page that it stands for, which is still the same pass.</summary>
    private sealed class Onward : RouterComponent
    {
        public override Promise Route(string uri, string? path) =>
            RouterSingleton.ReadyPromise.Then(router => router.InternalRouter.Route(uri, null));
    }
}
