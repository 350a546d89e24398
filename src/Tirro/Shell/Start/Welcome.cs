using Modules.Deeplinks;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.Persistence;
using Orvo.Remoting.Analytics;
using Orvo.Usage;
using Tirro.Experiments;

namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// Decides whether a launch begins with the onboarding, and shows it.
public sealed class Welcome(TirroLogic logic, LaunchOptions options)
{
    /// Ends the onboarding of whoever wants to log in.
    public const string HasAccount = "account";

    private const string AccountPage = "account/loginEmail";
    private const int RemotingWait = 3;

    private readonly ApplicationPersistentValue<int> _pendingOnboarding =
        new("Tirro.Model.TirroLogic#PendingOnboarding", 0);
    private bool _isDeciding;

    /// What ended the onboarding.
    private string _answer = "";

    /// Are not seen while the onboarding is.
    public IReadOnlyList<SceneObject> HideDuringOnboarding { get; set; } = [];

    public SceneEvent DisableVeilOnOnboarding { get; } = new();

    /// The first launch of this run has had its onboarding, or needs none.
    public Promise LaunchDecided { get; } = new();

    /// This version may no longer run.
    public bool ShouldBlockLaunch { get; set; }

    /// A new learner is about to be welcomed. Until then a link may say how.
    public bool IsWelcomeDue { get; private set; }

    /// The template of a link that was followed to install the application.
    public string? OnboardingDeeplinkOverride { get; set; }

    public void OnLaunch(LaunchType launchType)
    {
        // The learner may be away for an hour with the onboarding open.
        if (_isDeciding)
            return;
        _isDeciding = true;
        IsWelcomeDue = launchType == LaunchType.DebugAlwaysOnboarding;
        Decide(launchType).LogErrors();
    }

    public void SetMainUiVisibility(bool isVisible)
    {
        foreach (var hidden in HideDuringOnboarding)
            hidden.Active = isVisible;
    }

    public async Task ShowOnboarding()
    {
        if (string.IsNullOrEmpty(options.OnboardingTemplateUrl))
            return;
        SetMainUiVisibility(false);
        AppPerformance.Instance?.TrackAppOnboarding();
        try
        {
            var path = options.PerTriggerTemplate() ?? options.OnboardingTemplateUrl;
            if (SplashExperiment.GetVariant() == SplashExperiment.Variant.Treatment)
            {
                DisableVeilOnOnboarding.Raise();
                if (options.TextOf("t3_template_onboarding_rc_install_to_account") is { Length: > 0 } treated)
                    path = treated;
            }

            IsWelcomeDue = false;
            if (!string.IsNullOrEmpty(OnboardingDeeplinkOverride))
                await ShowUntilDismissed(OnboardingDeeplinkOverride);
            if (!logic.AppReady)
                await ShowUntilDismissed(path);
        }
        finally
        {
            SetMainUiVisibility(true);
        }
    }

    private async Task Decide(LaunchType launchType)
    {
        try
        {
            if (ShouldBlockLaunch)
            {
                Analytics.Track("kill_switch");
                return;
            }

            var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
            await options.Ready.Timeout(RemotingWait);
            await ServiceManager.DependOn<Deeplinks>(typeof(TirroLogic));
            await TirroDynamicLinkHandler.DynamicLinkReadyPromise;
            if (launchType != LaunchType.DebugAlwaysOnboarding && user.Value is not null
                && _pendingOnboarding.Value == 0)
                return;
            // What the learner answers is kept in their profile, which has to be there first.
            await logic.Sync.ModelSyncReady;
            // Still 1 at the next start if the program ends meanwhile: then it begins anew.
            _pendingOnboarding.Value = 1;
            try
            {
                await ShowOnboarding();
            }
            catch (Exception error)
            {
                Log.Error(error.ToString());
            }

            // The end of the program ends the onboarding, too, but not for good.
            if (_answer == HasAccount)
                WelcomeUnlessLoggedIn().LogErrors();
            else if (logic.IsRunning)
                _pendingOnboarding.Value = 0;
        }
        finally
        {
            _isDeciding = IsWelcomeDue = false;
            LaunchDecided.TryResolve();
        }
    }

    /// Whoever leaves the account's page without one is new here after all.
    private async Task WelcomeUnlessLoggedIn()
    {
        await logic.AppReadyPromise;
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        var router = await RouterSingleton.ReadyPromise;
        do
        {
            Promise left = new();
            router.OnUrlOpened.AddListener(Follow);
            await left;
            router.OnUrlOpened.RemoveListener(Follow);
            if (user.Value is { Email.Length: > 0 })
                break;
            await ShowUntilDismissed(options.PerTriggerTemplate() ?? options.OnboardingTemplateUrl ?? "");
            if (!logic.IsRunning)
                return;
            if (_answer == HasAccount)
                _ = RouterSingleton.PushUrl(AccountPage);
            else
                logic.FirstPage.OpenSuited();

            void Follow(string url)
            {
                if (!url.StartsWith("account/", StringComparison.Ordinal))
                    left.TryResolve();
            }
        }
        while (_answer == HasAccount);
        _pendingOnboarding.Value = 0;
    }

    /// A failure is logged, and the launch goes on.
    private async Task ShowUntilDismissed(string template)
    {
        _answer = "";
        try
        {
            var popups = await PopupManagerHelper.Service;
            var popup = await popups.ShowModalTemplatePlain(template);
            Modules.Splash.SplashController.Rest();
            _answer = await (popup.GetBelow<IDismissible>(withInactive: true)
                ?? throw new InvalidOperationException($"{template} can't be dismissed.")).Dismissed;
            if (_answer == HasAccount)
                logic.FirstPage.SetDeeplinkFirstPageOverride(AccountPage);
            logic.AppReady = true;
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
        }
    }
}
