using Backend;
using Modules.Init;
using Orvo.Core.Persistence;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The learner's session may end on another device, with a new password or with the account, also while the
/// program is closed. They are told, and somebody without a name is signed in: nobody's progress is saved.</summary>
public sealed class LostSessionNotice : LifecycleBehaviour
{
    private const int MaxBackoffSeconds = 60;
    private const string LocalCloud = "file";

    private readonly ApplicationPersistentValue<int> _hasAccount = new("Tirro.Accounts.LostSession#HasAccount", 0);

    /// <summary>Whose account that was, and at which cloud.</summary>
    private readonly ApplicationPersistentValue<string> _uid = new("Tirro.Accounts.LostSession#Uid", "");
    private readonly ApplicationPersistentValue<string> _cloudAddress = new("Tirro.Accounts.LostSession#Place", "");
    private bool _isSigningIn;

    /// <summary>Who was here last and hasn't left, with an account or without.</summary>
    private string _lastUid = "";

    public required AuthenticationController Controller { get; init; }

    /// <summary>Whoever leaves by themselves need not be told.</summary>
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
                Explain(cloud, identity.Uid, isElsewhere: _cloudAddress.Value.Length > 0 && _cloudAddress.Value != place).LogErrors();
            }

            if (identity is null && hasSeenSomebody)
                SignInAgain(user).LogErrors();
            hasSeenSomebody |= identity is not null;
            _lastUid = identity?.Uid ?? _lastUid;
        });
    }

    /// <summary>At once: whoever logs out often switches the computer off next.</summary>
    private void ForgetAccount()
    {
        _hasAccount.Value = 0;
        _lastUid = "";
        Stage.Running.Preferences.Flush();
    }

    /// <summary>Taken back to an older copy, a cloud may never have heard of somebody.</summary>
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

    /// <summary>It goes on until there is a network.</summary>
    private async Task SignInAgain(IAuthenticatedUser user)
    {
        if (_isSigningIn)
            return;
        _isSigningIn = true;
        Backoff pauses = new(1, MaxBackoffSeconds);
        while (Exists && user.Value is null)
        {
            await Task.Delay(pauses.Next(), Stage.Running.Clock.Provider);
            // Whoever logs in or out at this moment is somebody soon.
            if (!Exists || user.Value is not null || Controller.Value.Pending)
                continue;
            // What opened their account at the start may still do so.
            await Controller.SignUpAnonymousAsync(isAsked: false, _lastUid.Length > 0 ? _lastUid : null);
            if (Controller.Value.Error is CloudException { Code: CloudError.PermissionDenied })
                _lastUid = "";
        }

        _isSigningIn = false;
    }

    /// <param name="uid">Who is here now.</param>
    /// <param name="isElsewhere">The account is at another cloud, and nobody has ended anything.</param>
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
            // Under the same uid it would have been made anew a moment ago.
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
