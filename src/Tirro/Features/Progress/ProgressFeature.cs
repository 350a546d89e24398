/*
 * Puts together the part of the program that tracks learning: a route for lesson addresses, and a
 * lasting scene with the managers for levels, practice, path and visits. The managers are wired to
 * each other in Scene, where the order of creation matters. Onward passes unwrapped lesson
 * addresses to the main router.
 */
using Modules.Init;
using Orvo.UI;
using Tirro.Browser;
using Tirro.Shell;

namespace Tirro.Learning;

using Orvo.Core;

/// What the learner has learned, and everything that follows from it.
internal static class ProgressFeature
{
    public static Feature Of(Configuration configuration) => new()
    {
        Routes = [new("lesson", () => new WrappedUrlRouter
        {
            Assets = configuration.Content.ContentAssets, OnUnwrapRouter = new Onward(),
        })],
        Lasting = [() => Scene(configuration)],
    };

    private static SceneObject Scene(Configuration configuration)
    {
        var assets = configuration.Content.ContentAssets;
        // Created first because two others need this same instance: visits report finished tasks
        // to it, and the path's manager is given it. A second instance would miss those reports.
        PracticeSessionsManager sessions = new();
        ContentVisitStateController visits = new()
        {
            OnPracticeSessionTaskCompleted = { sessions.CompletePracticeSessionTask },
        };
        return new("Progress")
        {
            new SceneObject("Levels") { new ProgressionManager { PageAssets = assets } },
            new SceneObject("Practice") { sessions },
            new SceneObject("Path")
            {
                new ActivityDataManager { PageAssets = assets, PracticeSessionsManager = sessions },
            },
            new SceneObject("Visits") { visits },
        };
    }

    /// From a lesson's address on to the page that it stands for, which is still the same pass.
    private sealed class Onward : RouterComponent
    {
        /// <summary>
        /// An address can arrive before the router is there, so the routing is chained to its ready
        /// promise.
        /// </summary>
        public override Promise Route(string uri, string? path) =>
            RouterSingleton.ReadyPromise.Then(router => router.InternalRouter.Route(uri, null));
    }
}
