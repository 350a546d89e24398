using Modules.Content.Search;
using Modules.Init;
using Orvo.Core.Persistence;
using Orvo.Core.User;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.UI;
using Orvo.Usage;
using Tirro.Model;

namespace Tirro.Shell;

using Orvo.Core;
using Promise = Orvo.Core.Promise;

/// The heart of the application: starts its services, keeps the learner's model in step with the profile, and decides
/// what a launch shows first.
public sealed partial class TirroLogic : LifecycleBehaviour
{
    public const string ApplicationName = "Tirro";

    private readonly Promise _remoting = new();
    private ProfileSync? _sync;
    private IRemoteConfig? _remoteConfig;
    private bool _appReady;

    public static TirroLogic? Instance => Stage.Of<Running>().Logic;

    public required Configuration Configuration { get; init; }

    public WorkflowEffectsDelegate? WorkflowEffects { get; init; }

    /// Another device has taken over, or this one has it back.
    public SceneEvent LoginOnAnotherDevice { get; } = new();

    public SceneEvent LoginOnThisDevice { get; } = new();

    public ProfileSync Sync => _sync ??= new(CoreModelLocator.CoreModel);

    /// The first page is open.
    public Promise AppReadyPromise { get; } = new();

    /// Turned on once: the splash goes, and what waited for the application may act.
    public bool AppReady
    {
        get => _appReady;
        set
        {
            if (_appReady || !value || !Exists)
                return;
            _appReady = true;
            if (AppPerformance.Instance is { WasOnboarding: true } welcomed)
                welcomed.TrackAppBootedAfterOnboarding();
            else
                AppPerformance.Instance?.TrackAppBooted();
            Modules.Splash.SplashController.UnloadSplash();
            WorkflowEffects?.ReleaseTriggersLock();
        }
    }

    /// "desktop" to the program; a person is told the system's own name.
    public static string Platform => DeviceFacts.SystemName;

    public static void OnFeedback() => Feedback.SendFeedback(ApplicationName, Platform);

    public void RequestStoreRating() => Feedback.ForwardToStoreForRating(Configuration.AppIdentity);

    /// Shows what the template makes as soon as no other popup is open.
    public static void Popup(Func<SceneObject> template) => PopupManager.Service.Then(popups =>
    {
        var made = template();
        popups.Enqueue(made, made.GetBelow<IDismissible>(withInactive: true)?.Dismissed.Then(static _ => { }));
    });

    protected override void WakeStep()
    {
        base.WakeStep();
        Stage.Of<Running>().Logic = this;
    }

    protected override void StartStep()
    {
        PendingLoadCounter.PushSpinner();
        MutableObservable.ApplyUpdateBatch();
        // Every batch is applied at the end of the frame in which it began.
        MutableObservable.OnUpdateQueued += ApplyLater;
        UpdateGeo().LogErrors();
        FollowRemoteConfig().LogErrors();
        FollowMessages().LogErrors();
        FollowProfile().LogErrors();
        // The first pages will ask for them.
        ServiceManager.DependOn<MusicContentIndex>(typeof(TirroLogic));
        ServiceManager.DependOn<UsageModel>(typeof(TirroLogic));
    }

    protected override void DestroyStep()
    {
        MutableObservable.OnUpdateQueued -= ApplyLater;
        // No frame comes any more that would do it: first what the pages have left, which is saved, then the rest.
        MutableObservable.ApplyUpdateBatch();
        _sync?.SetProfileNode(null).LogErrors();
        MutableObservable.ApplyUpdateBatch();
        base.DestroyStep();
    }

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        Analytics.Track("foreground");
    }

    protected override void OnEnterBackground()
    {
        base.OnEnterBackground();
        Analytics.Track("background");
    }

    private static void ApplyLater() => EngineLast.ExecuteInLateUpdate(MutableObservable.ApplyUpdateBatch);

    private sealed class Running
    {
        public TirroLogic? Logic { get; set; }
    }
}
