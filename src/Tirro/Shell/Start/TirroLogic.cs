using Backend;
using Modules.CloudWorkflows;
using Modules.Content.Search;
using Modules.Geo;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.User;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.Usage;
using Ostra.Cloud.Firebase;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Starts the application: its services, the sync of the learner's model with the profile, and the first
/// page.</summary>
public sealed class TirroLogic : LifecycleBehaviour
{
    public const string ApplicationName = "Tirro";

    private ProfileSync? _sync;
    private bool _isAppReady;
    private bool _isStarted;

    public TirroLogic(LaunchOptions options)
    {
        Options = options;
        FirstPage = new(options);
        Onboarding = new(this, options);
    }

    public static TirroLogic? Instance => Stage.GetState<State>().Logic;

    public required Configuration Configuration { get; init; }

    public LaunchOptions Options { get; }

    public OnboardingLauncher Onboarding { get; }

    public FirstPage FirstPage { get; }

    public WorkflowEffectsDelegate? WorkflowEffects { get; init; }

    /// <summary>Raised when another device has taken over the learner's session.</summary>
    public SceneEvent LoginOnAnotherDevice { get; } = new();

    /// <summary>Raised when the learner's session belongs to this device.</summary>
    public SceneEvent LoginOnThisDevice { get; } = new();

    /// <summary>Raised when the learner's progress couldn't be read. It is tried again by itself.</summary>
    public SceneEvent ProfileUnavailable { get; } = new();

    public SceneEvent ProfileLoaded { get; } = new();

    public ProfileSync Sync => _sync ??= new(CoreModelLocator.CoreModel);

    /// <summary>Whether the learner is logging in to an earlier account, and leaves behind what they did here without
    /// one.</summary>
    public bool IsLoggingIn { get; set; }

    /// <summary>Resolves when the first page is open.</summary>
    public Promise AppReadyPromise => FirstPage.Opened;

    /// <summary>Whether the application can be used. Set once: the splash goes, and workflows may start.</summary>
    public bool AppReady
    {
        get => _isAppReady;
        set
        {
            if (_isAppReady || !value || !Exists)
                return;
            _isAppReady = true;
            if (AppPerformance.Instance is { WasOnboarding: true } performance)
                performance.TrackAppBootedAfterOnboarding();
            else
                AppPerformance.Instance?.TrackAppBooted();
            Modules.Splash.SplashController.UnloadSplash();
            WorkflowEffects?.ReleaseTriggersLock();
        }
    }

    /// <summary>False while the program ends. Popups that close then weren't answered by the learner.</summary>
    internal bool IsRunning => Exists && !IsQuitting;

    /// <summary>The system's name as people know it.</summary>
    public static string Platform => DeviceInfo.SystemName;

    public static void OnFeedback() => Feedback.SendFeedback(ApplicationName, Platform);

    public void RequestStoreRating() => Feedback.ForwardToStoreForRating(Configuration.AppIdentity);

    /// <summary>Opens the store's page, since desktops have no dialog to rate in place.</summary>
    public void RequestStoreRatingNative() => RequestStoreRating();

    /// <summary>Opens the first page. Further calls do nothing.</summary>
    public void StartAsync()
    {
        if (_isStarted || !Exists)
            return;
        _isStarted = true;
        FirstPage.Open(Sync.ModelSyncReady).LogErrors();
    }

    /// <summary>Shows a popup as soon as no other one is open.</summary>
    public static void Popup(Func<SceneObject> template) => PopupManager.Service.Then(popups =>
    {
        var built = Promise.Resolved().Then(template);
        popups.Enqueue(built, built.Then(static popup =>
            popup.GetBelow<IDismissible>(withInactive: true)?.Dismissed.Then(static _ => { }) ?? new Promise()));
    });

    protected override void WakeStep()
    {
        base.WakeStep();
        Stage.GetState<State>().Logic = this;
    }

    protected override void StartStep()
    {
        PendingLoadCounter.PushSpinner();
        MutableObservable.ApplyUpdateBatch();
        // Updates are applied at the end of the frame in which they were queued.
        MutableObservable.OnUpdateQueued += ApplyLater;
        UpdateGeo().LogErrors();
        SubscribeToRemoteConfig().LogErrors();
        SubscribeToProfile().LogErrors();
        // Started early, since the first pages need them.
        ServiceManager.DependOn<MusicContentIndex>(typeof(TirroLogic));
        ServiceManager.DependOn<UsageModel>(typeof(TirroLogic));
    }

    protected override void DestroyStep()
    {
        MutableObservable.OnUpdateQueued -= ApplyLater;
        // No further frame will apply updates. The pages' come first, while the model is still saved.
        MutableObservable.ApplyUpdateBatch();
        _sync?.SetProfileRtdbNodeAsync(null).LogErrors();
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

    private async Task UpdateGeo()
    {
        try
        {
            await Geo.GetCountryAsync(typeof(TirroLogic));
        }
        catch (InvalidOperationException)
        {
            // It was logged. The country is also stored with the profile.
        }

        LocaleAnalytics.OnDeviceSettings();
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        SubscribeUntilDestroy(user, static identity =>
        {
            if (identity is not null)
                UpdateCountry().LogErrors();
        });
    }

    private static async Task UpdateCountry()
    {
        var cloud = await ServiceManager.Get<Cloud>();
        if (cloud.Accounts.CurrentUser is null)
            return;
        var token = await cloud.Accounts.GetTokenAsync();
        await (await ServiceManager.Get<Geo>()).RequestUpdateProfiles("tirro", token);
    }

    private async Task SubscribeToRemoteConfig()
    {
        var config = await ServiceManager.DependOn<IRemoteConfig>(typeof(TirroLogic));
        RemoteConfigChanged();
        SubscribeUntilDestroy(
            () => config.OnConfigChanged += RemoteConfigChanged, () => config.OnConfigChanged -= RemoteConfigChanged);

        void RemoteConfigChanged() => Options.Read(config);
    }

    private async Task SubscribeToProfile()
    {
        Sync.Unavailable += ProfileUnavailable.Raise;
        Sync.Loaded += ProfileLoaded.Raise;
        var service = ServiceManager.DependOn<FirebaseUserProfile>(typeof(TirroLogic));
        // Without a network, a guest has no profile yet.
        Promise.Race(service.Then(), Sync.ModelSyncReady).WhenSettled(PendingLoadCounter.PopSpinner);
        if ((await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic))).Value is null)
            await Sync.ContinueAsGuest();
        var profile = await service;
        SubscribeUntilDestroy(profile, BeginSyncingModelWithProfile);
        await MonitorExclusiveSession(profile);
    }

    private void BeginSyncingModelWithProfile(DatabaseReference? node) =>
        SetProfile(node, isSignedOut: node is null).LogErrors();

    private Task SetProfile(DatabaseReference? node, bool isSignedOut) =>
        Sync.SetProfileRtdbNodeAsync(node, isSignedOut, hasLoggedIn: IsLoggingIn);

    private async Task MonitorExclusiveSession(FirebaseUserProfile profile)
    {
        var session = await ServiceManager.DependOn<IExclusiveSession>(typeof(TirroLogic));
        SubscribeUntilDestroy(session, _ => UpdateSessionActive(session, profile).LogErrors());
    }

    private async Task UpdateSessionActive(IExclusiveSession exclusive, FirebaseUserProfile profile)
    {
        var (isThisDevice, session) = exclusive.Value;
        Log.Attention(
            $"Session owner {(isThisDevice ? "THIS " : "OTHER")} {session.deviceName}, {session.deviceModel} " +
            $"({session.owner}) at {session.timestamp}");
        await SetProfile(isThisDevice ? profile.Value : null, isSignedOut: profile.Value is null);
        // Another device may have taken over while the profile was loaded.
        if (exclusive.Value.IsOwner != isThisDevice)
            return;
        if (isThisDevice)
            LoginOnThisDevice.Raise();
        else if (session.owner is { Length: > 0 })
            LoginOnAnotherDevice.Raise();
    }

    private static void ApplyLater() => EngineLast.ExecuteInLateUpdate(MutableObservable.ApplyUpdateBatch);

    private sealed class State
    {
        public TirroLogic? Logic { get; set; }
    }
}
