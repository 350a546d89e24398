using Orvo.Remoting.Analytics;
using Tirro.Events.Accounts;

namespace Tirro.Accounts;

/// <summary>Reports operations on the account to analytics: what the learner begins, and how it ends. No event says who
/// the learner is.</summary>
internal sealed class AccountAnalytics
{
    /// <summary>The operation that was begun and hasn't ended, or null.</summary>
    private (AccountActionType Type, CredentialProvider Provider)? _operation;

    /// <summary>The one instance. It outlives the page, since an operation can end after its page was closed.</summary>
    public static AccountAnalytics Instance => Stage.GetState<AccountAnalytics>();

    public void Subscribe(AuthenticationController controller)
    {
        controller.OnSignupSuccess.AddListener(email =>
        {
            // Anonymous accounts are created without the learner's doing, so they aren't reported.
            if (!string.IsNullOrEmpty(email))
                OnSuccess();
        });
        controller.OnLoginSuccess.AddListener(_ => OnSuccess());
        controller.OnLogoutSuccess.AddListener(_ => OnSuccess());
        controller.OnAccountDeleted.AddListener(OnCompleteDeleteAccount);
        controller.OnError.AddListener(OnError);
    }

    public void Subscribe(AccountsPageViewContent page) => page.OnPageSelect.AddListener(step =>
    {
        var hasAccount = !string.IsNullOrEmpty(page.Value.Identity?.Email);
        (AccountActionType Type, Action Begin)? selected = step switch
        {
            AccountRoutes.SignupEmail when !hasAccount => (AccountActionType.EmailSignup, OnSignUpEmail),
            AccountRoutes.LoginEmail when !hasAccount => (AccountActionType.EmailLogin, OnLoginWithEmail),
            AccountRoutes.DeleteAccount when hasAccount => (AccountActionType.DeleteAccount, OnStartDeleteAccount),
            _ => null,
        };
        // The page raises its step again when the form is sent. That begins a new operation only after a failure.
        if (step == AccountRoutes.DeleteReauthOK || selected?.Type == _operation?.Type)
            return;
        _operation = null;
        selected?.Begin();
    });

    public void OnSignUpEmail() => Begin(AccountActionType.EmailSignup, CredentialProvider.EmailPassword);

    public void OnLoginWithEmail() => Begin(AccountActionType.EmailLogin, CredentialProvider.EmailPassword);

    public void OnEnteredEmailCredentials() => Track(AccountAction.Credentials);

    public void OnContinueWithGoogle() => Begin(AccountActionType.FederatedLogin, CredentialProvider.Google);

    public void OnContinueWithApple() => Begin(AccountActionType.FederatedLogin, CredentialProvider.Apple);

    public void OnLogout() => Begin(AccountActionType.LogOut);

    public void OnStartDeleteAccount() => Begin(AccountActionType.DeleteAccount);

    public void OnCompleteDeleteAccount()
    {
        _operation = (AccountActionType.DeleteAccount, CredentialProvider.None);
        OnSuccess();
    }

    public void OnSuccess()
    {
        Track(AccountAction.Success);
        _operation = null;
    }

    public void OnError(Exception error)
    {
        if (CreateEvent(AccountAction.Failure) is not { } failure)
            return;
        var (message, code) = new ErrorMessageWrapper().Describe(error);
        Analytics.Track(new AccountErrorEvent { EventData = failure, ErrorCode = code, ErrorMessage = message });
        _operation = null;
    }

    private void Begin(AccountActionType type, CredentialProvider provider = CredentialProvider.None)
    {
        _operation = (type, provider);
        Track(AccountAction.Select);
    }

    private void Track(AccountAction phase)
    {
        if (CreateEvent(phase) is { } report)
            Analytics.Track(report);
    }

    /// <summary>Builds a new event for each phase, since earlier ones can still wait to be sent.</summary>
    private AccountEvent? CreateEvent(AccountAction phase) => _operation is var (type, provider)
        ? new() { Type = type, Provider = provider, Phase = phase } : null;
}
