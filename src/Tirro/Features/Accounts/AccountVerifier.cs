using Backend;
using Modules.Init;

namespace Tirro.Accounts;

/// Sends the link by which the learner shows that an address is theirs.
public sealed class AccountVerifier : Behaviour
{
    /// The mail is on its way, or wasn't needed, or could not be sent.
    public SceneEvent OnVerifiedUser { get; init; } = new();

    public void VerifyEmail() => Verify().LogErrors();

    private async Task Verify()
    {
        try
        {
            var accounts = (await ServiceManager.Get<Cloud>()).Accounts;
            if (accounts.CurrentUser is { IsEmailVerified: false })
                await accounts.SendVerificationAsync();
        }
        finally
        {
            OnVerifiedUser.Raise();
        }
    }
}
