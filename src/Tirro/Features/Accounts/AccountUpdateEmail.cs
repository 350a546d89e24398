using System.Text.RegularExpressions;
using Backend;
using Modules.Init;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Validates a new email address as it is typed, and changes it after checking the password.</summary>
public sealed class AccountUpdateEmail : LifecycleBehaviour
{
    private string _newEmailAddress = "";
    private string _passwordUsed = "";
    private Backend.Accounts? _accounts;
    private Task _update = Task.CompletedTask;

    public required AuthenticationController AuthController { get; init; }

    public required TextField PasswordField { get; init; }

    public required TextField NewEmailField { get; init; }

    /// <summary>The field in which the new address is typed once more.</summary>
    public required TextField NewEmailConfirmField { get; init; }

    public string EmailValidatorRegex { get; init; } = Fields.EmailPattern;

    public string PasswordValidatorRegex { get; init; } = ".+";

    /// <summary>Raised with a message if the new address can't be used.</summary>
    public SceneEvent<string> OnErrorAccountExists { get; init; } = new();

    /// <summary>Raised while the new address is invalid.</summary>
    public SceneEvent<string> OnInvalidInput { get; init; } = new();
    public SceneEvent<string> OnValidInput { get; init; } = new();
    public SceneEvent<string> OnInvalidPasswordInput { get; init; } = new();
    public SceneEvent<string> OnValidPasswordInput { get; init; } = new();

    /// <summary>Raised while the second address is invalid or differs from the first, or the password is
    /// missing.</summary>
    public SceneEvent<string> OnInvalidSecondInput { get; init; } = new();
    public SceneEvent<string> OnValidSecondInput { get; init; } = new();

    /// <summary>Raised if both addresses are valid, but differ.</summary>
    public SceneEvent<string> OnInvalidSecondInputAnim { get; init; } = new();

    /// <summary>Whether an address and a password wait for the change to continue.</summary>
    public bool IsChangePending => _newEmailAddress.Length > 0 && _passwordUsed.Length > 0;

    /// <summary>Starts the change. A second press while it runs is ignored.</summary>
    public void UpdateEmail()
    {
        if (_update.IsCompleted)
        {
            _update = UpdateEmail(_accounts?.CurrentUser?.Email ?? "", PasswordField.Text, NewEmailField.Text.Trim());
            _update.LogErrors();
        }
    }

    /// <summary>Checks the new address and then the password. <see cref="OnContinueEmailUpdate"/> does the
    /// rest.</summary>
    public async Task UpdateEmail(string currentEmail, string currentPassword, string newEmail)
    {
        ClearPendingChange();
        if (_accounts is null)
            return;
        if (newEmail.Equals(currentEmail, StringComparison.OrdinalIgnoreCase))
        {
            OnErrorAccountExists.Raise("This is your address already.");
            return;
        }

        IReadOnlyList<string> providers;
        try
        {
            providers = await _accounts.ProvidersOfAsync(newEmail);
        }
        catch (CloudException error)
        {
            AuthController.OnError.Raise(error);
            return;
        }

        if (providers.Count > 0)
        {
            OnErrorAccountExists.Raise("Email is already in use by another account.");
            return;
        }

        _passwordUsed = currentPassword;
        _newEmailAddress = newEmail;
        await AuthController.ReauthenticateEmailAsync(currentEmail, currentPassword);
    }

    /// <summary>Changes the email address. Called once the password has been checked.</summary>
    public void OnContinueEmailUpdate() => DoUpdateEmail().LogErrors();

    /// <summary>Validates all three fields after one of them has changed.</summary>
    /// <param name="value">The text of the changed field, which isn't needed.</param>
    public void PerformEmailValidation(string value)
    {
        var password = PasswordField.Text;
        var email = NewEmailField.Text;
        var repeatedEmail = NewEmailConfirmField.Text;
        (IsFullMatch(password, PasswordValidatorRegex) ? OnValidPasswordInput : OnInvalidPasswordInput).Raise(password);
        (IsFullMatch(email, EmailValidatorRegex) ? OnValidInput : OnInvalidInput).Raise(email);
        if (Regex.IsMatch(password, PasswordValidatorRegex) && IsFullMatch(repeatedEmail, EmailValidatorRegex))
        {
            if (repeatedEmail == email)
            {
                OnValidSecondInput.Raise(repeatedEmail);
                return;
            }

            OnInvalidSecondInputAnim.Raise(repeatedEmail);
        }

        OnInvalidSecondInput.Raise(repeatedEmail);
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        ServiceManager.Get<Cloud>().Then(cloud => _accounts = cloud.Accounts);
        // A failed attempt must not leave its address or password to the next one.
        SubscribeUntilDestroy(AuthController.OnError, _ => ClearPendingChange());
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        foreach (var field in new[] { NewEmailField, NewEmailConfirmField, PasswordField })
            SubscribeUntilDisable(field.Changed, PerformEmailValidation);
        PerformEmailValidation("");
    }

    private async Task DoUpdateEmail()
    {
        if (!IsChangePending)
            return;
        var email = _newEmailAddress;
        await AuthController.UpdateEmailAsync(email);
        ClearPendingChange();
    }

    private void ClearPendingChange()
    {
        _newEmailAddress = "";
        _passwordUsed = "";
    }

    private static bool IsFullMatch(string text, string pattern)
    {
        var match = Regex.Match(text, pattern);
        return match.Success && match.Value == text;
    }
}
