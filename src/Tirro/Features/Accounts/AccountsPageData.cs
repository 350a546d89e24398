using Modules.Init;

namespace Tirro.Accounts;

/// <summary>What the account's page shows: the signed-in user, the step that its URL names, and whether an operation is
/// running.</summary>
public sealed record AccountsPageData(IUserIdentity? Identity, string Page, bool OperationPending);

/// <summary>What the learner asks for on the account's page.</summary>
public sealed class AccountsPageEvents
{
    public SceneEvent OnClose { get; init; } = new();

    /// <summary>Raised when the learner wants to see the form to sign up.</summary>
    public SceneEvent OnSignUpWithEmail { get; init; } = new();

    /// <summary>Raised with the email address and the password to sign up with.</summary>
    public SceneEvent<string, string> OnSignupEmailCredentials { get; init; } = new();

    /// <summary>Raised when the learner wants to see the form to log in.</summary>
    public SceneEvent OnLogInWithEmail { get; init; } = new();

    /// <summary>Raised with the email address and the password to log in with.</summary>
    public SceneEvent<string, string> OnLoginEmailCredentials { get; init; } = new();

    /// <summary>Raised with the email address and the password, which are checked before the account is
    /// deleted.</summary>
    public SceneEvent<string, string> OnReauthenticateWithEmailCredentials { get; init; } = new();
    public SceneEvent OnReauthenticateWithGoogle { get; init; } = new();
    public SceneEvent OnReauthenticateWithApple { get; init; } = new();
    public SceneEvent OnContinueWithGoogle { get; init; } = new();
    public SceneEvent OnContinueWithApple { get; init; } = new();
    public SceneEvent OnLogout { get; init; } = new();
    public SceneEvent OnDidLogIn { get; init; } = new();

    /// <summary>Raised when the learner opens the steps that lead to <see cref="OnDeleteAccount"/>.</summary>
    public SceneEvent OnStartAccountDelete { get; init; } = new();
    public SceneEvent OnDeleteAccount { get; init; } = new();
    public SceneEvent OnStartChangeEmail { get; init; } = new();

    /// <summary>Raised with the email address to which a link for a new password is sent.</summary>
    public SceneEvent<string> OnForgotPassword { get; init; } = new();

    /// <summary>Raised with the email address whenever it is typed, so that it outlives the page.</summary>
    public SceneEvent<string> OnSetUserName { get; init; } = new();
    public SceneEvent<string> OnSetPassword { get; init; } = new();
}

/// <summary>The common base of the page's view and of its content.</summary>
public abstract class AccountsPageLink : ReactiveLink<AccountsPageData, AccountsPageEvents>;

/// <summary>The page's model, kept up to date with the signed-in user.</summary>
public sealed class AccountsPageDataSource : ReactiveDataSource<AccountsPageData>
{
    private IAuthenticatedUser? _authUser;

    public bool OperationPending
    {
        get => Model.Value.OperationPending;
        set => Model.Swap(data => data with { OperationPending = value });
    }

    private IMutableObservable<AccountsPageData> Model =>
        Data ?? throw new InvalidOperationException("The account's page has no model yet.");

    public void SetCurrentUser(IUserIdentity? identity) => Model.Swap(data => data with { Identity = identity });

    public void SetPage(string page) => Model.Swap(data => data with { Page = page });

    protected override IMutableObservable<AccountsPageData> InitializeData() =>
        new Observable<AccountsPageData>(new(null, "", false));

    protected override void EnableStep() => ServiceManager.Get<IAuthenticatedUser>().Then(user =>
    {
        if (Exists && ActiveAndEnabled)
            UpdateUser(user);
    });

    protected override void DisableStep() => UpdateUser(null);

    private void UpdateUser(IAuthenticatedUser? user)
    {
        _authUser.Unsubscribe(SetCurrentUser);
        _authUser = user;
        _authUser.Subscribe(SetCurrentUser, ObservableSubscription.Hot);
    }
}
