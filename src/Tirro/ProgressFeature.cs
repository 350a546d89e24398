using Modules.Init;
using Tirro.Browser;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>What the learner has learned, and everything that follows from it.</summary>
internal static class ProgressFeature
{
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
        PracticeSessionsManager sessions = new()
        {
            OnPracticeSessionCompleted = { ShowToast },
            OnPracticeSessionCompletedProgression =
            {
                static () =>
                    DailyChallengeManager.Instance?.ProgressChallenge(ChallengeType.CompletePracticeSession, 1),
                () => streaks.OnProgressionItemCompleted(nameof(ProgressionSubtype.DailyPractice)),
            },
        };
        ContentVisitStateController visits = new()
        {
            OnPracticeSessionTaskCompleted = { sessions.CompletePracticeSessionTask },
            OnShowModuleCompletedPopup = { ModuleCompletedPopup.Open },
        };
        DailyChallengeManager challenge = new() { PageAssets = assets };
        ActivityTimeTracker time = new();
        FinishedModule finished = new(assets, visits);
        ProgressionManager levels = new() { PageAssets = assets };
        ProgressionAnalytics.Follow(levels);
        StreakAnalytics.Follow(streaks);
        PracticeSessionAnalytics.Follow(sessions);
        DailyChallengeAnalytics.Follow(challenge);
        LessonAnalytics.Follow(visits);
        RouterSingleton.ReadyPromise.Then(router =>
        {
            router.OnUrlOpened.AddListener(ActivityBreak.PageOpened);
            router.OnUrlOpened.AddListener(visits.OnNavigateToUrl);
            router.OnUrlOpened.AddListener(LessonAnalytics.OnNavigateToUrl);
            router.OnUrlOpened.AddListener(time.Follow);
            router.OnUrlOpened.AddListener(challenge.PageOpened);
            router.OnUrlOpened.AddListener(finished.PageOpened);
        });
        return new("Progress")
        {
            new SceneObject("Levels") { levels },
            new SceneObject("Practice") { sessions },
            new SceneObject("Path")
            {
                new ActivityDataManager { PageAssets = assets, PracticeSessionsManager = sessions },
            },
            new SceneObject("Visits") { visits },
            new SceneObject("Challenge") { challenge },
            new SceneObject("Time")
            {
                time,
                new NewDay(() =>
                {
                    time.ResetDailyTimes();
                    sessions.CheckExistingPracticeSession();
                    challenge.CheckAndGenerateNewChallenge();
                }),
            },
            new SceneObject("Streaks") { new HideStreaksExperiment(), streaks },
            new SceneObject("Reminders") { new PracticeReminders() },
        };
    }

    /// <summary>A link or a message may have no more than the lesson's name. With its place on the path it counts there
    /// too.</summary>
    private static string WithPlaceOnPath(string address, JsonNode lesson)
    {
        if (address.Contains('?') || !lesson.Has("lesson_number"))
            return address;
        var whole = LearnCardRenderer.LinkOf(JsonNode.Object(("data_link", address.TrimEnd('/'))), lesson);
        if (RouterSingleton.CurrentUrl == address)
            RouterSingleton.ReplaceCurrentUrl(whole, route: false);
        return whole;
    }

    private static void ShowToast(string text, string type) => ActivityBreak.Begun.Then(() => ToastManager.Show(
        text, type switch
        {
            "streaktrack" => Looks.Icon("flame"),
            "dailygoaltrack" => Looks.Icon("clock"),
            _ => Looks.Icon("check"),
        },
        position: ToastPosition.Bottom));

    /// <summary>From a lesson's address on to the page that it stands for, which is still the same pass.</summary>
    private sealed class Onward : RouterComponent
    {
        public override Promise Route(string uri, string? path) =>
            RouterSingleton.ReadyPromise.Then(router => router.InternalRouter.Route(uri, null));
    }
}
