using Backend;
using Modules.Init;
using Orvo.Core.Persistence;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The learner's session may end on another device, with a new password or with the account, also while the
/// program is closed. They are told, and somebody without a name is signed in: nobody's progress is saved.</summary>
public sealed class LostSession : LifecycleBehaviour
{
    private const int MaxPause = 60;
    private const string OwnFile = "file";

    private readonly ApplicationPersistentValue<int> _hasAccount = new("Tirro.Accounts.LostSession#HasAccount", 0);

    /// <summary>Whose account that was, and at which cloud.</summary>
    private readonly ApplicationPersistentValue<string> _uid = new("Tirro.Accounts.LostSession#Uid", "");
    private readonly ApplicationPersistentValue<string> _place = new("Tirro.Accounts.LostSession#Place", "");
    private bool _isFindingSomebody;

    /// <summary>Who was here last and hasn't left, with an account or without.</summary>
    private string _last = "";

    public required AuthenticationController Controller { get; init; }

    /// <summary>Whoever leaves by themselves need not be told.</summary>
    private bool IsLeaving =>
        Controller.Value is { Pending: true, Phase: AuthenticationPhase.LogOut or AuthenticationPhase.DeleteAccount };

    protected override void StartStep() => Follow().LogErrors();

    private async Task Follow()
    {
        var user = await ServiceManager.Get<IAuthenticatedUser>();
        var cloud = await ServiceManager.Get<Cloud>();
        var place = cloud.IsServer ? cloud.Options.Place : OwnFile;
        var hasSeenSomebody = false;
        SubscribeUntilDestroy(user, identity =>
        {
            if (identity is { IsRegistered: true })
                (_hasAccount.Value, _uid.Value, _place.Value) = (1, identity.Uid ?? "", place);
            else if (IsLeaving)
                ForgetAccount();
            else if (identity is not null && _hasAccount.Value == 1)
                Tell(cloud, identity.Uid, isElsewhere: _place.Value.Length > 0 && _place.Value != place).LogErrors();
            if (identity is null && hasSeenSomebody)
                FindSomebody(user).LogErrors();
            hasSeenSomebody |= identity is not null;
            _last = identity?.Uid ?? _last;
        });
    }

    /// <summary>At once: whoever logs out often switches the computer off next.</summary>
    private void ForgetAccount()
    {
        (_hasAccount.Value, _last) = (0, "");
        Stage.Running.Preferences.Flush();
    }

    /// <summary>Taken back to an older copy, a cloud may never have heard of somebody.</summary>
    private static async Task<bool> IsForgotten(Cloud cloud, string uid)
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
    private async Task FindSomebody(IAuthenticatedUser user)
    {
        if (_isFindingSomebody)
            return;
        _isFindingSomebody = true;
        Backoff pauses = new(1, MaxPause);
        while (Exists && user.Value is null)
        {
            await Task.Delay(pauses.Next(), Stage.Running.Clock.Provider);
            // Whoever logs in or out at this moment is somebody soon.
            if (!Exists || user.Value is not null || Controller.Value.Pending)
                continue;
            // What opened their account at the start may still do so.
            await Controller.SignUpAnonymousAsync(isAsked: false, _last.Length > 0 ? _last : null);
            if (Controller.Value.Error is CloudException { Code: CloudError.PermissionDenied })
                _last = "";
        }

        _isFindingSomebody = false;
    }

    /// <param name="uid">Who is here now.</param>
    /// <param name="isElsewhere">The account is at another cloud, and nobody has ended anything.</param>
    private async Task Tell(Cloud cloud, string? uid, bool isElsewhere)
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
            true when _place.Value == OwnFile && _uid.Value == uid => (
                "Sign up here once more", "This server doesn't know your account yet. Your progress is with you.",
                "Sign up", AccountSteps.SignupEmail),
            true => (
                "You are at another server", "Log in with the account that you have there, or sign up once more.",
                "Log in", AccountSteps.LoginEmail),
            // Under the same uid it would have been made anew a moment ago.
            false when _uid.Value.Length > 0 && (_uid.Value == uid || await IsForgotten(cloud, _uid.Value)) => (
                "Sign up here once more",
                cloud.IsServer ? "This server came back from an older copy, which doesn't know your account."
                    : "Your progress came back from an older copy, which doesn't know your account.",
                "Sign up", AccountSteps.SignupEmail),
            _ => (
                "You are logged out here", "The password was changed, or the account deleted, on another device.",
                "Log in", AccountSteps.LoginEmail),
        };
        if ((await ModalPopup.Show(PopupFrame.Medal("user"), title, text, button, "Later")).index == 0)
            AccountSteps.Open(step);
    }
}
