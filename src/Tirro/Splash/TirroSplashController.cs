using Modules.Init;
using Modules.Splash;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;

namespace Tirro.Splash;

/// <summary>Tracked when the splash screen appears.</summary>
public sealed class SplashShownEvent : ITypedEvent;

/// <summary>Registers the services, waits for the network and for analytics, and loads the main scene.</summary>
public sealed class TirroSplashController : SplashController
{
    private static readonly Colour FailedColour = new(0.5f, 0.5f, 0.5f);

    private readonly Action<int> _showStatus;
    private Analytics.IPerformance? _startMeasurement;
    private Promise _readyToLoad = new();
    private Routine? _revealRoutine;

    public TirroSplashController() => _showStatus = _ => ShowStatus();

    public required Configuration AppConfig { get; init; }

    /// <summary>The splash screen in the design of the device's group. It is built before everything else.</summary>
    public required SplashVariantConfig Splash { get; init; }

    /// <summary>Registers further services besides those of the configuration.</summary>
    public Action? ExtraRecipes { get; init; }

    /// <summary>Returns whether the app can start without a network.</summary>
    public Func<Task<bool>>? CanBeginOffline { get; init; }

    protected override void OnStart()
    {
        Stage.Running.IsUserWaiting = true;
        _startMeasurement = Analytics.Performance("splash_ready");
        SplashExperiment.GetVariant();
        ExtraRecipes?.Invoke();
        AppConfig.Initialize();
        ServiceManager.Initialize();
        AnalyticsEvent.LogEventDirectly(new SplashShownEvent());
        Promise offlineStart = new();
        BeginOffline(offlineStart).LogErrors();
        _readyToLoad = Promise.Race(NetConnectivity.Ready, offlineStart).Then(() =>
        {
            GoogleApiAvailability.AssertAvailability();
            ForEachCounter(static (counter, handler) => counter.Subscribe(handler));
            return ServiceManager.DependOn<IAnalytics>(typeof(TirroSplashController)).Then(static _ => { });
        });

        _revealRoutine = StartRoutine(RevealSpinner());
        base.OnStart();
    }

    /// <summary>Does nothing, since windows aren't rotated.</summary>
    protected override Promise FixRotation() => Promise.Resolved();

    protected override void LoadScene(int sceneId) => _readyToLoad.Then(() =>
    {
        _startMeasurement?.Realtime();
        Stage.Running.Scenes.Open(sceneId);
    }).Catch(ShowFailure);

    protected override void StopAnimations()
    {
        _revealRoutine?.Stop();
        Splash.Spinner.Object.Active = false;
        Splash.StatusText?.Object.Active = false;
    }

    protected override void UnloadSplashScene()
    {
        StopCounting();
        Stage.Running.IsUserWaiting = false;
        // The page below can be used while the splash screen fades out.
        Splash.SplashScreen.IsHitTestVisible = false;
        Fade(Splash.SplashScreen, 0, Splash.StartFadeDuration).Completed(base.UnloadSplashScene);
    }

    protected override void DestroyStep()
    {
        StopCounting();
        base.DestroyStep();
    }

    private static Tween Fade(Group group, float alpha, float seconds) =>
        group.TweenAlpha(alpha, seconds);

    private static void ForEachCounter(Action<Orvo.Core.IObservable<int>, Action<int>> action, Action<int> handler)
    {
        action(ServiceManager.CompletedServices, handler);
        action(ServiceManager.RequestedServices, handler);
        action(NetworkResource.CompletedDownloads, handler);
        action(NetworkResource.RequestedDownloads, handler);
    }

    private void ForEachCounter(Action<Orvo.Core.IObservable<int>, Action<int>> action) =>
        ForEachCounter(action, _showStatus);

    private void StopCounting() => ForEachCounter(static (counter, handler) => counter.Unsubscribe(handler));

    private async Task BeginOffline(Promise start)
    {
        if (CanBeginOffline is not null && await CanBeginOffline())
            start.Resolve();
    }

    private void ShowStatus()
    {
        var completed = NetworkResource.CompletedDownloads.Value + ServiceManager.CompletedServices.Value;
        var requested = NetworkResource.RequestedDownloads.Value + ServiceManager.RequestedServices.Value;
        Splash.StatusText?.Text = string.Format(Splash.StatusTextFormat, $"{completed}/{requested}");
    }

    private IEnumerator<Wait> RevealSpinner()
    {
        yield return Wait.Seconds(Splash.SpinnerDelay);
        Splash.Spinner.Object.Active = true;
        Splash.Spinner.Alpha = 0;
        Fade(Splash.Spinner, 1, Splash.WaitFadeDuration);
        if (Splash.StatusText is not { } status)
            yield break;
        // Nothing can be counted before there is a network, but the reason for the delay is shown.
        ShowStatus();
        status.Object.Active = true;
        status.Colour = status.Colour.WithAlpha(0);
        status.TweenAlpha(1, Splash.WaitFadeDuration);
    }

    private void ShowFailure(Exception error)
    {
        _revealRoutine?.Stop();
        Splash.Fader.TweenColour(FailedColour, Splash.WaitFadeDuration);
        Fade(Splash.Spinner, 0, Splash.WaitFadeDuration);
        StopCounting();
        var text = error.ToString();
        Log.Error(text);
        Dictionary<string, object?> parameters = new() { ["error_code"] = ComputeHash(text) };
        // Analytics itself may have failed.
        if (ServiceManager.GetInstance<IAnalytics>() is null)
            AnalyticsEvent.LogEventDirectly("splash_failed", parameters);
        else
            Analytics.Track("splash_failed", parameters);
        if (Splash.StatusText is not { } status)
            return;
        // An unfinished fade would bring the old colour back.
        Stage.Running.Tweens.Kill(status);
        status.Text = Splash.ErrorMessage + "\n" + error.Message;
        status.Colour = Colour.Black;
        status.Object.Active = true;
    }

    /// <summary>Returns a hash that is the same on every machine.</summary>
    internal static int ComputeHash(string text)
    {
        // Two hashes, each of every other character, are combined at the end.
        var evenHash = 5381;
        var oddHash = 5381;
        var end = text.IndexOf('\0') is var zero and >= 0 ? zero : text.Length;
        for (var i = 0; i < end; i += 2)
        {
            evenHash = evenHash * 33 ^ text[i];
            if (i + 1 < end)
                oddHash = oddHash * 33 ^ text[i + 1];
        }

        return evenHash + oddHash * 1566083941;
    }
}
