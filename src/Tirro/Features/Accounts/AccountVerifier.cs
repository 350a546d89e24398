using Backend;
using Modules.Init;

namespace Tirro.Accounts;

/// <summary>Sends the link by which the learner shows that an address is theirs.</summary>
public sealed class AccountVerifier : Behaviour
{
    private static readonly TimeSpan DoublePress = TimeSpan.FromSeconds(1);

    private Task _verifying = Task.CompletedTask;

    public required AuthenticationController AuthController { get; init; }

    /// <summary>The mail is on its way, or wasn't needed.</summary>
    public SceneEvent OnVerifiedUser { get; init; } = new();

    /// <summary>Whoever presses twice gets one mail.</summary>
    public void VerifyEmail()
    {
        if (!_verifying.IsCompleted)
            return;
        _verifying = Verify();
        _verifying.LogErrors();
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
