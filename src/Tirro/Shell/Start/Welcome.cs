using Modules.Deeplinks;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.Persistence;
using Orvo.Remoting.Analytics;
using Orvo.Usage;
using Tirro.Experiments;

namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// <summary>Decides whether a launch begins with the onboarding, and shows it.</summary>
public sealed class Welcome(TirroLogic logic, LaunchOptions options)
{
    /// <summary>Ends the onboarding of whoever wants to log in.</summary>
    public const string HasAccount = "account";

    /// <summary>Of a preference that is 1 until somebody has gone through the onboarding.</summary>
    public const string PendingKey = "Tirro.Model.TirroLogic#PendingOnboarding";

    private const string AccountPage = "account/loginEmail";
    private const int ConfigTimeout = 3;

    private readonly ApplicationPersistentValue<int> _pendingOnboarding = new(PendingKey, 0);
    private Task _launch = Task.CompletedTask;
    private string? _onboardingDeeplinkOverride;

    /// <summary>Are not seen while the onboarding is.</summary>
    public IReadOnlyList<SceneObject> HideDuringOnboarding { get; set; } = [];

    public SceneEvent DisableVeilOnOnboarding { get; } = new();

    /// <summary>The first launch of this run has had its onboarding, or needs none.</summary>
    public Promise LaunchDecided { get; } = new();

    /// <summary>This version may no longer run.</summary>
    public bool ShouldBlockLaunch { get; set; }

    /// <summary>A new learner is about to be welcomed. Until then a link may say how.</summary>
    public bool IsWelcomeDue { get; private set; }

    /// <summary>The template of a link that was followed to install the application.</summary>
    public void SetDeeplinkOnboardingOverride(string? template) => _onboardingDeeplinkOverride = template;

    public void OnLaunch(LaunchType launchType)
    {
        // The learner may be away for an hour with the onboarding open.
        if (!_launch.IsCompleted)
            return;
        IsWelcomeDue = launchType == LaunchType.DebugAlwaysOnboarding;
        // Still 1 at the next start if the program ends meanwhile, even on the splash: then it begins anew.
        if (IsWelcomeDue)
            _pendingOnboarding.Value = 1;
        _launch = Decide(launchType);
        _launch.LogErrors();
    }

    public void SetMainUiVisibility(bool isVisible)
    {
        foreach (var hidden in HideDuringOnboarding)
            hidden.Active = isVisible;
    }

    /// <summary>Ends with what has ended the onboarding; with nothing where there is none.</summary>
    public async Task<string> ShowOnboarding()
    {
        if (string.IsNullOrEmpty(options.OnboardingTemplateUrl))
            return "";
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
            var answer = string.IsNullOrEmpty(_onboardingDeeplinkOverride)
                ? "" : await ShowUntilDismissed(_onboardingDeeplinkOverride);
            return logic.AppReady ? answer : await ShowUntilDismissed(path);
        }
        finally
        {
            SetMainUiVisibility(true);
        }
    }

    private async Task Decide(LaunchType launchType)
    {
        var answer = "";
        try
        {
            if (!await IsWelcomeWanted(launchType))
                return;
            // What the learner answers is kept in their profile, which has to be there first.
            await logic.Sync.ModelSyncReady;
            _pendingOnboarding.Value = 1;
            try
            {
                answer = await ShowOnboarding();
            }
            catch (Exception error)
            {
                Log.Error(error.ToString());
            }
        }
        finally
        {
            IsWelcomeDue = false;
            LaunchDecided.TryResolve();
        }

        if (answer == HasAccount)
            await WelcomeUnlessLoggedIn();
        // The end of the program ends the onboarding, too, but not for good.
        if (logic.IsRunning)
            _pendingOnboarding.Value = 0;
    }

    private async Task<bool> IsWelcomeWanted(LaunchType launchType)
    {
        if (ShouldBlockLaunch)
        {
            Analytics.Track("kill_switch");
            return false;
        }

        // A server that answers late makes nobody new who was here before.
        var former = (await ServiceManager.Get<Backend.Cloud>()).Accounts.FormerUser;
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        await options.Ready.Timeout(ConfigTimeout);
        await ServiceManager.DependOn<Deeplinks>(typeof(TirroLogic));
        await TirroDynamicLinkHandler.DynamicLinkReadyPromise;
        return launchType == LaunchType.DebugAlwaysOnboarding || (user.Value is null && former is null)
            || _pendingOnboarding.Value != 0;
    }

    /// <summary>Whoever leaves the account's page without one is new here after all.</summary>
    private async Task WelcomeUnlessLoggedIn()
    {
        await logic.AppReadyPromise;
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        while (true)
        {
            await LeavingAccountPage();
            if (user.Value is { Email.Length: > 0 })
                return;
            var answer = await ShowUntilDismissed(options.PerTriggerTemplate() ?? options.OnboardingTemplateUrl ?? "");
            if (!logic.IsRunning)
                return;
            if (answer != HasAccount)
            {
                logic.FirstPage.OpenForLearner();
                return;
            }

            _ = RouterSingleton.PushUrl(AccountPage);
        }
    }

    internal static async Task LeavingAccountPage()
    {
        var router = await RouterSingleton.ReadyPromise;
        Promise left = new();
        router.OnUrlOpened.AddListener(Follow);
        await left;
        router.OnUrlOpened.RemoveListener(Follow);

        // What opens above the page, or only reports something, is no other place.
        void Follow(string url)
        {
            if (!RouterSingleton.CurrentUrl.StartsWith("account/", StringComparison.Ordinal))
                left.TryResolve();
        }
    }

    /// <summary>A failure is logged, and the launch goes on.</summary>
    private async Task<string> ShowUntilDismissed(string template)
    {
        try
        {
            var popups = await PopupManagerHelper.Service;
            var popup = await popups.ShowModalTemplatePlain(template);
            Modules.Splash.SplashController.Rest();
            var answer = await (popup.GetBelow<IDismissible>(withInactive: true)
                ?? throw new InvalidOperationException($"{template} can't be dismissed.")).Dismissed;
            if (answer == HasAccount)
                logic.FirstPage.SetDeeplinkFirstPageOverride(AccountPage);
            logic.AppReady = true;
            return answer;
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
            return "";
        }
    }
}
