using Backend;
using Modules.Init;
using Orvo.Core.Persistence;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Tells the learner when their session was ended on another device, by a new password or by deleting the
/// account. Then signs in to an anonymous account, for without one no progress is saved.</summary>
public sealed class LostSessionNotice : LifecycleBehaviour
{
    private const int MaxBackoffSeconds = 60;
    private const string LocalCloud = "file";

    private readonly ApplicationPersistentValue<int> _hasAccount = new("Tirro.Accounts.LostSession#HasAccount", 0);

    /// <summary>The id of that account.</summary>
    private readonly ApplicationPersistentValue<string> _uid = new("Tirro.Accounts.LostSession#Uid", "");
    /// <summary>The address of that account's cloud.</summary>
    private readonly ApplicationPersistentValue<string> _cloudAddress = new("Tirro.Accounts.LostSession#Place", "");
    private bool _isSigningIn;

    /// <summary>The id of the last account that wasn't left by a log-out. May be anonymous.</summary>
    private string _lastUid = "";

    public required AuthenticationController Controller { get; init; }

    /// <summary>Whether the learner has ended the session by themselves.</summary>
    private bool IsLeaving =>
        Controller.Value is { Pending: true, Phase: AuthenticationPhase.LogOut or AuthenticationPhase.DeleteAccount };

    protected override void StartStep() => Follow().LogErrors();

    private async Task Follow()
    {
        var user = await ServiceManager.Get<IAuthenticatedUser>();
        var cloud = await ServiceManager.Get<Cloud>();
        var place = cloud.IsServer ? cloud.Options.Place : LocalCloud;
        var hasSeenSomebody = false;
        SubscribeUntilDestroy(user, identity =>
        {
            if (identity is { IsRegistered: true })
            {
                _hasAccount.Value = 1;
                _uid.Value = identity.Uid ?? "";
                _cloudAddress.Value = place;
            }
            else if (IsLeaving)
            {
                ForgetAccount();
            }
            else if (identity is not null && _hasAccount.Value == 1)
            {
                var isElsewhere = _cloudAddress.Value.Length > 0 && _cloudAddress.Value != place;
                Explain(cloud, identity.Uid, isElsewhere).LogErrors();
            }

            if (identity is null && hasSeenSomebody)
                SignInAgain(user).LogErrors();
            hasSeenSomebody |= identity is not null;
            _lastUid = identity?.Uid ?? _lastUid;
        });
    }

    /// <summary>Forgets the account. Written at once, for many learners switch the computer off after a
    /// log-out.</summary>
    private void ForgetAccount()
    {
        _hasAccount.Value = 0;
        _lastUid = "";
        Stage.Running.Preferences.Flush();
    }

    /// <summary>Whether the cloud doesn't know the account, which happens if it was restored from an older
    /// copy.</summary>
    private static async Task<bool> IsUnknownTo(Cloud cloud, string uid)
    {
        try
        {
            return uid.Length > 0 && !await cloud.Accounts.IsKnownAsync(uid);
        }
        catch (CloudException)
        {
            return false;
        }
    }

    /// <summary>Signs in to an anonymous account, and tries again until that succeeds.</summary>
    private async Task SignInAgain(IAuthenticatedUser user)
    {
        if (_isSigningIn)
            return;
        _isSigningIn = true;
        Backoff pauses = new(1, MaxBackoffSeconds);
        while (Exists && user.Value is null)
        {
            await Task.Delay(pauses.Next(), Stage.Running.Clock.Provider);
            // A log-in or log-out is in progress.
            if (!Exists || user.Value is not null || Controller.Value.Pending)
                continue;
            // The device may still be allowed to open the last account.
            await Controller.SignUpAnonymousAsync(isAsked: false, _lastUid.Length > 0 ? _lastUid : null);
            if (Controller.Value.Error is CloudException { Code: CloudError.PermissionDenied })
                _lastUid = "";
        }

        _isSigningIn = false;
    }

    /// <param name="uid">The id of the present account.</param>
    /// <param name="isElsewhere">Whether the account belongs to another cloud, so that its session didn't end.</param>
    private async Task Explain(Cloud cloud, string? uid, bool isElsewhere)
    {
        _hasAccount.Value = 0;
        if (isElsewhere && !cloud.IsServer)
        {
            await ModalPopup.Show(
                PopupFrame.Medal("user"), "You play without your server",
                "Your account waits for you there. What you do now stays on this computer.", "Go on");
            return;
        }

        var (title, text, button, step) = isElsewhere switch
        {
            true when _cloudAddress.Value == LocalCloud && _uid.Value == uid => (
                "Sign up here once more", "This server doesn't know your account yet. Your progress is with you.",
                "Sign up", AccountRoutes.SignupEmail),
            true => (
                "You are at another server", "Log in with the account that you have there, or sign up once more.",
                "Log in", AccountRoutes.LoginEmail),
            // With the same uid it has just been created anew.
            false when _uid.Value.Length > 0 && (_uid.Value == uid || await IsUnknownTo(cloud, _uid.Value)) => (
                "Sign up here once more",
                cloud.IsServer ? "This server came back from an older copy, which doesn't know your account."
                    : "Your progress came back from an older copy, which doesn't know your account.",
                "Sign up", AccountRoutes.SignupEmail),
            _ => (
                "You are logged out here", "The password was changed, or the account deleted, on another device.",
                "Log in", AccountRoutes.LoginEmail),
        };
        if ((await ModalPopup.Show(PopupFrame.Medal("user"), title, text, button, "Later")).index == 0)
            AccountRoutes.Open(step);
    }
}
