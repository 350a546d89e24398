using Modules.Deeplinks;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.Persistence;
using Orvo.Remoting.Analytics;
using Orvo.Usage;
using Tirro.Splash;

namespace Tirro.Shell;

/// <summary>Decides whether a launch begins with the onboarding, and shows it.</summary>
public sealed class OnboardingLauncher(TirroLogic logic, LaunchOptions options)
{
    /// <summary>The answer that ends the onboarding of a learner who wants to log in.</summary>
    public const string HasAccountAnswer = "account";

    /// <summary>The key of a preference that is 1 until the onboarding was finished.</summary>
    public const string PendingKey = "Tirro.Model.TirroLogic#PendingOnboarding";

    private const string AccountPage = "account/loginEmail";

    private const int ConfigTimeoutSeconds = 3;
    private const int LogInPollMilliseconds = 100;

    private readonly ApplicationPersistentValue<int> _pendingOnboarding = new(PendingKey, 0);
    private readonly Observable<bool> _isBlocked = new();
    private Task _launch = Task.CompletedTask;
    private string? _onboardingDeeplinkOverride;

    /// <summary>The objects that are hidden during the onboarding.</summary>
    public IReadOnlyList<SceneObject> HideDuringOnboarding { get; set; } = [];

    /// <summary>Raised when an experiment shows the onboarding without the dark veil behind it.</summary>
    public SceneEvent DisableVeilOnOnboarding { get; } = new();

    /// <summary>Resolves when the onboarding is over, or not needed.</summary>
    public Promise LaunchDecided { get; } = new();

    /// <summary>Whether this version may not run, so that nothing is started until it may.</summary>
    public bool ShouldBlockLaunch
    {
        get => _isBlocked.Value;
        set => _isBlocked.Value = value;
    }

    /// <summary>Whether the onboarding is about to be shown. Until then a link may replace it.</summary>
    public bool IsOnboardingDue { get; private set; }

    /// <summary>Sets a template that is shown before the onboarding. It comes from the link by which the application
    /// was installed.</summary>
    public void SetDeeplinkOnboardingOverride(string? template) => _onboardingDeeplinkOverride = template;

    /// <summary>Resolves when this version may run, which is usually at once.</summary>
    public Promise WaitUntilAllowed() => _isBlocked.WaitFor(static isBlocked => !isBlocked).Then();

    /// <summary>Shows the onboarding if the launch needs it, and then resolves <see cref="LaunchDecided"/>.</summary>
    public void OnLaunch(LaunchType launchType)
    {
        // The onboarding may still be open from an earlier launch.
        if (!_launch.IsCompleted)
            return;
        IsOnboardingDue = launchType == LaunchType.DebugAlwaysOnboarding;
        // If the program ends before the onboarding does, it begins again at the next start.
        if (IsOnboardingDue)
            _pendingOnboarding.Value = 1;
        _launch = RunLaunch(launchType);
        _launch.LogErrors();
    }

    /// <summary>Asks the next learner at this computer, after a log-out. If the program ends before they have answered,
    /// its next start asks.</summary>
    public void AskNextLearner()
    {
        if (!_launch.IsCompleted || string.IsNullOrEmpty(options.OnboardingTemplateUrl))
            return;
        _pendingOnboarding.Value = 1;
        Stage.Running.Preferences.Flush();
        _launch = AskAfterLogOut();
        _launch.LogErrors();
    }

    public void SetMainUiVisibility(bool isVisible)
    {
        foreach (var hidden in HideDuringOnboarding)
            hidden.Active = isVisible;
    }

    /// <summary>Shows the onboarding. Returns the answer that ended it, or "" if there is none.</summary>
    public async Task<string> ShowOnboarding()
    {
        if (string.IsNullOrEmpty(options.OnboardingTemplateUrl))
            return "";
        SetMainUiVisibility(false);
        AppPerformance.Instance?.TrackAppOnboarding();
        try
        {
            var path = options.FindPerTriggerTemplate() ?? options.OnboardingTemplateUrl;
            if (SplashExperiment.GetVariant() == SplashExperiment.Variant.Treatment)
            {
                DisableVeilOnOnboarding.Raise();
                if (options.GetText("t3_template_onboarding_rc_install_to_account") is { Length: > 0 } treatmentPath)
                    path = treatmentPath;
            }

            IsOnboardingDue = false;
            var answer = string.IsNullOrEmpty(_onboardingDeeplinkOverride)
                ? "" : await ShowUntilDismissed(_onboardingDeeplinkOverride);
            // The application is ready once the learner has answered a template, so the usual one isn't needed after
            // that.
            return logic.AppReady ? answer : await ShowUntilDismissed(path);
        }
        finally
        {
            SetMainUiVisibility(true);
        }
    }

    private async Task RunLaunch(LaunchType launchType)
    {
        var answer = "";
        try
        {
            if (!await IsOnboardingNeeded(launchType))
                return;
            // The learner's answers are stored in the profile, so it has to be loaded.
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
            IsOnboardingDue = false;
            LaunchDecided.TryResolve();
        }

        if (answer == HasAccountAnswer)
            await RepeatUnlessLoggedIn();
        // If the program ends, the onboarding wasn't finished.
        if (logic.IsRunning)
            _pendingOnboarding.Value = 0;
    }

    private async Task<bool> IsOnboardingNeeded(LaunchType launchType)
    {
        if (ShouldBlockLaunch)
        {
            Analytics.Track("kill_switch");
            await WaitUntilAllowed();
        }

        // Without the server's answer, an earlier account tells that the learner isn't new.
        var formerUser = (await ServiceManager.Get<Backend.Cloud>()).Accounts.LocalFileUser;
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        await options.Ready.Timeout(ConfigTimeoutSeconds);
        await ServiceManager.DependOn<Deeplinks>(typeof(TirroLogic));
        await TirroDynamicLinkHandler.DynamicLinkReadyPromise;
        var isUnknown = user.Value is null && formerUser is null && !ProfileSync.HasGuest;
        return launchType == LaunchType.DebugAlwaysOnboarding || isUnknown || _pendingOnboarding.Value != 0;
    }

    private async Task AskAfterLogOut()
    {
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        // The answers would otherwise be stored for the former learner.
        await user.WaitFor(static identity => identity is not { IsRegistered: true });
        if (await WantsToLogIn(user))
            await RepeatUnlessLoggedIn();
        if (logic.IsRunning)
            _pendingOnboarding.Value = 0;
    }

    /// <summary>Shows the onboarding again to a learner who leaves the account page without logging in.</summary>
    private async Task RepeatUnlessLoggedIn()
    {
        await logic.AppReadyPromise;
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        var guestId = user.Value?.Uid;
        do
        {
            await WaitForAccountPageLeft();
            // The learner may have left the page while the cloud was still answering.
            while (logic.IsLoggingIn && !HasLoggedIn())
                await Task.Delay(TimeSpan.FromMilliseconds(LogInPollMilliseconds), Stage.Running.Clock.Provider);
        }
        while (!HasLoggedIn() && await WantsToLogIn(user));

        bool HasLoggedIn() => user.Value is { IsRegistered: true } current && current.Uid != guestId;
    }

    /// <summary>Shows the onboarding above the open page, and then the page that suits the answers. Returns whether that
    /// is the account page.</summary>
    private async Task<bool> WantsToLogIn(IAuthenticatedUser user)
    {
        var answer = await ShowUntilDismissed(
            options.FindPerTriggerTemplate() ?? options.OnboardingTemplateUrl ?? "");
        if (!logic.IsRunning)
            return false;
        // A learner who has just signed up has an account, and can give that answer to skip the questions.
        if (answer != HasAccountAnswer || user.Value is { IsRegistered: true })
        {
            logic.FirstPage.OpenForLearner();
            return false;
        }

        _ = RouterSingleton.PushUrl(AccountPage);
        return true;
    }

    /// <summary>Completes when the learner leaves the account pages.</summary>
    internal static async Task WaitForAccountPageLeft()
    {
        var router = await RouterSingleton.ReadyPromise;
        Promise pageLeft = new();
        router.OnUrlOpened.AddListener(OnUrlChanged);
        await pageLeft;
        router.OnUrlOpened.RemoveListener(OnUrlChanged);

        // Layers above the page, and URLs that only report something, don't count.
        void OnUrlChanged(string url)
        {
            if (!RouterSingleton.CurrentUrl.StartsWith("account/", StringComparison.Ordinal))
                pageLeft.TryResolve();
        }
    }

    /// <summary>Shows a template until it is dismissed, and returns the answer. If it fails, the error is logged, and
    /// the launch continues.</summary>
    private async Task<string> ShowUntilDismissed(string template)
    {
        try
        {
            var popups = await PopupManagerHelper.Service;
            var popup = await popups.ShowModalTemplatePlain(template);
            Modules.Splash.SplashController.PauseAnimations();
            var answer = await (popup.GetBelow<IDismissible>(withInactive: true)
                ?? throw new InvalidOperationException($"{template} can't be dismissed.")).Dismissed;
            if (answer == HasAccountAnswer)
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
