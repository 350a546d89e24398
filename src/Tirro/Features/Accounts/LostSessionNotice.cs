using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Notices when the learner's session has ended on another device, by a new password or by deleting the
/// account, even while the program was closed. Explains that, and signs in an anonymous account, without which no
/// progress is saved.</summary>
public sealed class LostSessionNotice : LifecycleBehaviour
{
    private LastAccount _account = new();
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
        email.Trim().Equals(
            LastAccount.Read(Stage.Running.Preferences).Email, StringComparison.OrdinalIgnoreCase);

    protected override void StartStep() => SubscribeToUser().LogErrors();

    private async Task SubscribeToUser()
    {
        var user = await ServiceManager.Get<IAuthenticatedUser>();
        var cloud = await ServiceManager.Get<Cloud>();
        _account = LastAccount.Read(Stage.Running.Preferences);
        var wasSignedIn = false;
        SubscribeUntilDestroy(user, identity =>
        {
            if (identity is { IsRegistered: true })
            {
                Save(new(identity.Uid ?? "", identity.Email ?? "", AddressOf(cloud), IsSignedIn: true));
            }
            else if (IsLeaving)
            {
                ForgetAccount();
            }
            else if (identity is not null && _account.IsSignedIn)
            {
                Explain(cloud, identity.Uid).LogErrors();
            }

            if (identity is null && wasSignedIn)
                SignInAgain(cloud, user).LogErrors();
            wasSignedIn |= identity is not null;
            _lastUid = identity?.Uid ?? _lastUid;
        });
    }

    private static string AddressOf(Cloud cloud) =>
        cloud.IsServer ? cloud.Options.Location : LastAccount.ThisComputer;

    private void Save(LastAccount account)
    {
        if (account == _account)
            return;
        _account = account;
        account.Save(Stage.Running.Preferences);
    }

    /// <summary>Forgets the account, and writes that to disk at once: after a log-out the computer is often switched
    /// off.</summary>
    private void ForgetAccount()
    {
        Save(_account with { Email = "", IsSignedIn = false });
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
    private async Task Explain(Cloud cloud, string? uid)
    {
        await NoticeQueue.BreakStarted;
        // They may have logged in again, or been told already.
        if (!_account.IsSignedIn || Controller.Value.CurrentIdentity is { IsRegistered: true })
            return;
        _account = _account with { IsSignedIn = false };
        var (title, text, button, step) = await FindReason(cloud, uid) switch
        {
            Reason.StartedWithoutServer => (
                "You play without your server",
                "Your account waits for you there. What you do now stays on this computer.", "Go on", null),
            Reason.NewToServer => (
                "Sign up here once more", "This server doesn't know your account yet. Your progress is with you.",
                "Sign up", AccountRoutes.SignupEmail),
            Reason.OtherServer => (
                "You are at another server", "Log in with the account that you have there, or sign up once more.",
                "Log in", AccountRoutes.LoginEmail),
            Reason.OlderCopy => (
                "Sign up here once more",
                cloud.IsServer ? "This server came back from an older copy, which doesn't know your account."
                    : "Your progress came back from an older copy, which doesn't know your account.",
                "Sign up", AccountRoutes.SignupEmail),
            _ => (
                "You are logged out here",
                "The account was logged out or deleted, or its password changed, on another device.",
                "Log in", AccountRoutes.LoginEmail),
        };
        var answer = await ModalPopup.Show(
            PopupFrame.Medal("user"), title, text, step is null ? [button] : [button, "Later"]);
        // If the program ends before the answer, the next start tells it again.
        if (!IsQuitting)
            _account.Save(Stage.Running.Preferences);
        if (answer.index == 0 && step is not null)
            AccountRoutes.Open(step);
    }

    private async Task<Reason> FindReason(Cloud cloud, string? uid)
    {
        if (_account.Cloud.Length > 0 && _account.Cloud != AddressOf(cloud))
        {
            return !cloud.IsServer ? Reason.StartedWithoutServer
                : _account.Cloud == LastAccount.ThisComputer && _account.Uid == uid ? Reason.NewToServer
                : Reason.OtherServer;
        }

        // With the same uid, the account was just created again.
        return _account.Uid.Length > 0 && (_account.Uid == uid || await IsUnknownTo(cloud, _account.Uid))
            ? Reason.OlderCopy : Reason.EndedElsewhere;
    }

    /// <summary>Why the account isn't signed in any more.</summary>
    private enum Reason
    {
        /// <summary>It is on a server, and the program was started without that.</summary>
        StartedWithoutServer,

        /// <summary>It was on this computer. The progress has come along to a server that doesn't know the account
        /// yet.</summary>
        NewToServer,
        OtherServer,

        /// <summary>The cloud was restored from a copy that is older than the account.</summary>
        OlderCopy,

        /// <summary>The account was deleted or its password changed on another device, or this is a copy of the folder
        /// of a device that has logged out.</summary>
        EndedElsewhere,
    }
}
