using Modules.Init;
using Orvo.Core.Utility;
using Ostra.Cloud.Firebase;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Onboarding;

// Decides which pages are shown.
public sealed partial class OnboardingWithPermissions
{
    private static readonly ServiceManager.Resolver Services = ServiceManager.ResolveFor<OnboardingWithPermissions>();

    /// <summary>Whether to show pages that ask for an email address and a password.</summary>
    public bool RequireEmailAndPassword { get; set; }

    /// <summary>Whether the learner has begun to sign up during the onboarding.</summary>
    public bool SignUpStarted { get; set; }

    public bool AskForPushOnAccountCreation { get; set; } = true;

    /// <summary>Asks for permission to show notifications, and continues whatever the answer is.</summary>
    public async void OnRequestNotification()
    {
        try
        {
            _ = (await Services.Service<FirebaseNotificationService>()).PermissionManager.Request();
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
        }

        NextPage();
    }

    /// <summary>Asks for permission to show notifications after an account was created.</summary>
    public void HandleEmailPushConsentPages()
    {
        if (AskForPushOnAccountCreation && !LocalNotificationManager.PushNotificationsGranted())
            LocalNotificationManager.CheckAndRequestNotification(skipSettings: true);
        OnProceedEmailConsent.Raise();
    }

    private async Task<bool> ShouldOpenPage(OnboardingPageStatus pageStatus, string pageId)
    {
        var key = $"{nameof(OnboardingWithPermissions)}/{Name}/{pageId}";
        return pageStatus switch
        {
            OnboardingPageStatus.NotificationPermission => await NeedToRequestNotificationAsync(),
            OnboardingPageStatus.OncePerProfile => await ShouldShowPageForCurrentProfile(key),
            OnboardingPageStatus.OncePerDevice => IsFirstOnDevice(key),
            OnboardingPageStatus.Signup => await ShouldShowSignupAsync(),
            OnboardingPageStatus.EmailCredentials => RequireEmailAndPassword,
            OnboardingPageStatus.OncePerProfileOnlySignup =>
                SignUpStarted && await ShouldShowPageForCurrentProfile(key),
            OnboardingPageStatus.MicrophonePermission or OnboardingPageStatus.AttPermission => false,
            OnboardingPageStatus.Disable => false,
            _ => true,
        };
    }

    private static async Task<bool> NeedToRequestNotificationAsync() =>
        (await Services.Service<FirebaseNotificationService>()).PermissionManager.Value == PermissionState.NotRequested;

    private static async Task<bool> ShouldShowSignupAsync() =>
        string.IsNullOrEmpty((await Services.Service<IAuthenticatedUser>()).Value?.Uid);

    /// <summary>Returns whether the page wasn't shown yet, and marks it as shown in the profile, so that other devices
    /// don't show it again.</summary>
    private static async Task<bool> ShouldShowPageForCurrentProfile(string pageUrl)
    {
        var model = CoreModelLocator.CoreModel;
        await model.WaitForAsync(static m => m.ProfileLoaded);
        if (model.Value.ContentVisits.GetContentVisitState(pageUrl) == ContentState.Visited)
            return false;
        model.CursorContentVisits().Swap(visits => visits.WithContentVisitState(pageUrl, ContentState.Visited));
        return true;
    }

    /// <summary>Returns whether the page wasn't shown on this device yet, and marks it as shown.</summary>
    private static bool IsFirstOnDevice(string key)
    {
        var preferences = Stage.Running.Preferences;
        var isFirst = !preferences.Has(key);
        preferences.Set(key, 1);
        return isFirst;
    }
}
