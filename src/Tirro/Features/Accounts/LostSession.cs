using Modules.Init;
using Orvo.Core.Persistence;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The learner's session may end on another device, with a new password or with the account, also while the
/// program is closed. They are told, and somebody without a name is signed in: nobody's progress is saved.</summary>
public sealed class LostSession : LifecycleBehaviour
{
    private const int LongestPause = 60;

    private readonly ApplicationPersistentValue<int> _hasAccount = new("Tirro.Accounts.LostSession#HasAccount", 0);
    private bool _isFindingSomebody;

    public required AuthenticationController Controller { get; init; }

    /// <summary>Whoever leaves by themselves need not be told.</summary>
    private bool IsLeaving =>
        Controller.Value is { Pending: true, Phase: AuthenticationPhase.LogOut or AuthenticationPhase.DeleteAccount };

    protected override void StartStep() => Follow().LogErrors();

    private async Task Follow()
    {
        var user = await ServiceManager.Get<IAuthenticatedUser>();
        var hasSeenSomebody = false;
        SubscribeUntilDestroy(user, identity =>
        {
            if (identity is { IsRegistered: true })
                _hasAccount.Value = 1;
            else if (IsLeaving)
                _hasAccount.Value = 0;
            else if (identity is not null && _hasAccount.Value == 1)
                Tell();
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

    private void Tell()
    {
        _hasAccount.Value = 0;
        ModalPopup.Show(
            "You are logged out here", "The password was changed, or the account deleted, on another device.",
            "Log in", "Later").Then(static answer =>
            {
                if (answer.index == 0)
                    AccountSteps.Open(AccountSteps.LoginEmail);
            });
    }
}
