using Modules.Init;
using Orvo.Core.Persistence;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The learner's session may end on another device, with a new password or with the account, also while the
/// program is closed. They are told, and somebody without a name is signed in: nobody's progress is saved.</summary>
public sealed class LostSession : LifecycleBehaviour
{
    private const int LongestPause = 60;
    private const string OwnFile = "file";

    private readonly ApplicationPersistentValue<int> _hasAccount = new("Tirro.Accounts.LostSession#HasAccount", 0);

    /// <summary>Whose account that was, and at which cloud.</summary>
    private readonly ApplicationPersistentValue<string> _uid = new("Tirro.Accounts.LostSession#Uid", "");
    private readonly ApplicationPersistentValue<string> _place = new("Tirro.Accounts.LostSession#Place", "");
    private bool _isFindingSomebody;

    public required AuthenticationController Controller { get; init; }

    /// <summary>Whoever leaves by themselves need not be told.</summary>
    private bool IsLeaving =>
        Controller.Value is { Pending: true, Phase: AuthenticationPhase.LogOut or AuthenticationPhase.DeleteAccount };

    protected override void StartStep() => Follow().LogErrors();

    private async Task Follow()
    {
        var user = await ServiceManager.Get<IAuthenticatedUser>();
        var cloud = await ServiceManager.Get<global::Backend.Cloud>();
        var place = cloud.IsServer ? cloud.Options.Place : OwnFile;
        var hasSeenSomebody = false;
        SubscribeUntilDestroy(user, identity =>
        {
            if (identity is { IsRegistered: true })
                (_hasAccount.Value, _uid.Value, _place.Value) = (1, identity.Uid ?? "", place);
            else if (IsLeaving)
                _hasAccount.Value = 0;
            else if (identity is not null && _hasAccount.Value == 1)
                Tell(
                    isElsewhere: _place.Value.Length > 0 && _place.Value != place,
                    hasCome: _place.Value == OwnFile && _uid.Value == identity.Uid);
            if (identity is null && hasSeenSomebody)
                FindSomebody(user).LogErrors();
            hasSeenSomebody |= identity is not null;
        });
    }

    /// <summary>It goes on until there is a network.</summary>
    private async Task FindSomebody(IAuthenticatedUser user)
    {
        if (_isFindingSomebody)
            return;
        _isFindingSomebody = true;
        Pauses pauses = new(1, LongestPause);
        while (Exists && user.Value is null)
        {
            await Task.Delay(pauses.Next(), Stage.Running.Clock.Provider);
            // Whoever logs in or out at this moment is somebody soon.
            if (Exists && user.Value is null && !Controller.Value.Pending)
                await Controller.SignUpAnonymousAsync(isAsked: false);
        }

        _isFindingSomebody = false;
    }

    /// <param name="isElsewhere">The account is at another cloud, and nobody has ended anything.</param>
    /// <param name="hasCome">What the learner has achieved there is here.</param>
    private void Tell(bool isElsewhere, bool hasCome)
    {
        _hasAccount.Value = 0;
        var (title, text, button, step) = (isElsewhere, hasCome) switch
        {
            (true, true) => (
                "Sign up here once more", "This server doesn't know your account yet. Your progress is with you.",
                "Sign up", AccountSteps.SignupEmail),
            (true, false) => (
                "You are at another server", "Log in with the account that you have there, or sign up once more.",
                "Log in", AccountSteps.LoginEmail),
            _ => (
                "You are logged out here", "The password was changed, or the account deleted, on another device.",
                "Log in", AccountSteps.LoginEmail),
        };
        ModalPopup.Show(PopupFrame.Medal("user"), title, text, button, "Later").Then(answer =>
        {
            if (answer.index == 0)
                AccountSteps.Open(step);
        });
    }
}
