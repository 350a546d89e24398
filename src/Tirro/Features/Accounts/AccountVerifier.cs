using Backend;
using Modules.Init;

namespace Tirro.Accounts;

/// Sends the link by which the learner shows that an address is theirs.
public sealed class AccountVerifier : Behaviour
{
    private static readonly TimeSpan DoublePress = TimeSpan.FromSeconds(1);

    private Task _verifying = Task.CompletedTask;

    public required AuthenticationController AuthController { get; init; }

    /// The mail is on its way, or wasn't needed.
    public SceneEvent OnVerifiedUser { get; init; } = new();

    /// Whoever presses twice gets one mail.
    public void VerifyEmail()
    {
        if (_verifying.IsCompleted)
            (_verifying = Verify()).LogErrors();
    }

    private async Task Verify()
    {
        try
        {
            var accounts = (await ServiceManager.Get<Cloud>()).Accounts;
            if (accounts.CurrentUser is { IsEmailVerified: false })
                await accounts.SendVerificationAsync();
        }
        catch (CloudException error)
        {
            AuthController.OnError.Raise(error);
            return;
        }

        OnVerifiedUser.Raise();
        await Task.Delay(DoublePress, Stage.Running.Clock.Provider);
    }
}
