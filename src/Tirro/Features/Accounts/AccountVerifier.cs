using Backend;
using Modules.Init;

namespace Tirro.Accounts;

/// <summary>Sends the mail that confirms the learner's email address.</summary>
public sealed class AccountVerifier : Behaviour
{
    private static readonly TimeSpan DoublePressTime = TimeSpan.FromSeconds(1);

    private Task _verifying = Task.CompletedTask;

    public required AuthenticationController AuthController { get; init; }

    /// <summary>Raised once the mail was sent, or if the email address was confirmed already.</summary>
    public SceneEvent OnVerifiedUser { get; init; } = new();

    /// <summary>Sends the mail. A second press within a second is ignored.</summary>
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
        await Task.Delay(DoublePressTime, Stage.Running.Clock.Provider);
    }
}
