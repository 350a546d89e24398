using Backend;
using Modules.Init;
using Orvo.Core.Persistence;
using Ostra.Cloud.Firebase;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Notices when the learner's session has ended on another device, by a new password or by deleting the
/// account, even while the program was closed. Explains that, and signs in an anonymous account, without which no
/// progress is saved.</summary>
public sealed class LostSessionNotice : LifecycleBehaviour
{
    /// <summary>Stands for accounts that are stored on this computer.</summary>
    private const string LocalCloud = "file";

    private const string EmailKey = "Tirro.Accounts.LostSession#Email";

    /// <summary>1 while the learner is signed in to an account with an email address, also after a restart.</summary>
    private readonly ApplicationPersistentValue<int> _hasAccount = new("Tirro.Accounts.LostSession#HasAccount", 0);

    /// <summary>The uid of the last account that was signed in here.</summary>
    private readonly ApplicationPersistentValue<string> _accountUid = new("Tirro.Accounts.LostSession#Uid", "");

    /// <summary>The email address of that account; "" after a log-out.</summary>
    private readonly ApplicationPersistentValue<string> _accountEmail = new(EmailKey, "");

    /// <summary>The URL of the server that has the account, or <see cref="LocalCloud"/>.</summary>
    private readonly ApplicationPersistentValue<string> _cloudAddress = new("Tirro.Accounts.LostSession#Place", "");
    private bool _isSigningIn;

    /// <summary>The uid of the latest user, with or without an account; "" after a log-out.</summary>
    private string _lastUid = "";

    public required AuthenticationController Controller { get; init; }

    /// <summary>Whether the learner is logging out or deleting the account, which needs no explanation.</summary>
    private bool IsLeaving =>
        Controller.Value is { Pending: true, Phase: AuthenticationPhase.LogOut or AuthenticationPhase.DeleteAccount };

    /// <summary>Whether an email address is that of the account whose session has ended here. Its learner didn't log
    /// out, so what was done here since is theirs.</summary>
    public static bool IsLostAccount(string email) =>
        email.Trim().Equals(Stage.Running.Preferences.GetText(EmailKey), StringComparison.OrdinalIgnoreCase);

    protected override void StartStep() => SubscribeToUser().LogErrors();

    private async Task SubscribeToUser()
    {
        var user = await ServiceManager.Get<IAuthenticatedUser>();
        var cloud = await ServiceManager.Get<Cloud>();
        var cloudAddress = cloud.IsServer ? cloud.Options.Location : LocalCloud;
        var wasSignedIn = false;
        SubscribeUntilDestroy(user, identity =>
        {
            if (identity is { IsRegistered: true })
            {
                _hasAccount.Value = 1;
                _accountUid.Value = identity.Uid ?? "";
                _accountEmail.Value = identity.Email ?? "";
                _cloudAddress.Value = cloudAddress;
            }
            else if (IsLeaving)
            {
                ForgetAccount();
            }
            else if (identity is not null && _hasAccount.Value == 1)
            {
                var isOtherCloud = _cloudAddress.Value.Length > 0 && _cloudAddress.Value != cloudAddress;
                Explain(cloud, identity.Uid, isOtherCloud).LogErrors();
            }

            if (identity is null && wasSignedIn)
                SignInAgain(cloud, user).LogErrors();
            wasSignedIn |= identity is not null;
            _lastUid = identity?.Uid ?? _lastUid;
        });
    }

    /// <summary>Forgets the account, and writes that to disk at once: after a log-out the computer is often switched
    /// off.</summary>
    private void ForgetAccount()
    {
        _hasAccount.Value = 0;
        _accountEmail.Value = "";
        _lastUid = "";
        Stage.Running.Preferences.Flush();
    }

    /// <summary>Whether the cloud doesn't know an account, as after it was restored from an older backup.</summary>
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

    /// <summary>Signs in an anonymous account, and tries again until there is a network.</summary>
    private async Task SignInAgain(Cloud cloud, IAuthenticatedUser user)
    {
        if (_isSigningIn)
            return;
        _isSigningIn = true;
        await cloud.RetryWhile(() => Exists && user.Value is null, async () =>
        {
            // A running operation signs the learner in itself.
            if (Controller.Value.Pending)
                return;
            // The uid that signed in at the start may still be valid.
            await Controller.SignUpAnonymousAsync(showErrors: false, _lastUid.Length > 0 ? _lastUid : null);
            if (Controller.Value.Error is CloudException { Code: CloudError.PermissionDenied })
                _lastUid = "";
        });
        _isSigningIn = false;
    }

    /// <summary>Tells the learner why they are signed out, and what they can do, as soon as they are in no
    /// activity.</summary>
    /// <param name="uid">The uid of the user who is signed in now.</param>
    /// <param name="isOtherCloud">Whether the account is in another cloud, so that no session has ended.</param>
    private async Task Explain(Cloud cloud, string? uid, bool isOtherCloud)
    {
        await NoticeQueue.BreakStarted;
        // They may have logged in again, or been told already.
        if (_hasAccount.Value == 0 || Controller.Value.CurrentIdentity is { IsRegistered: true })
            return;
        _hasAccount.Value = 0;
        if (isOtherCloud && !cloud.IsServer)
        {
            await ModalPopup.Show(
                PopupFrame.Medal("user"), "You play without your server",
                "Your account waits for you there. What you do now stays on this computer.", "Go on");
            return;
        }

        var (title, text, button, step) = isOtherCloud switch
        {
            true when _cloudAddress.Value == LocalCloud && _accountUid.Value == uid => (
                "Sign up here once more", "This server doesn't know your account yet. Your progress is with you.",
                "Sign up", AccountRoutes.SignupEmail),
            true => (
                "You are at another server", "Log in with the account that you have there, or sign up once more.",
                "Log in", AccountRoutes.LoginEmail),
            // With the same uid, the account was just created again.
            false when _accountUid.Value.Length > 0
                && (_accountUid.Value == uid || await IsUnknownTo(cloud, _accountUid.Value)) => (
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
