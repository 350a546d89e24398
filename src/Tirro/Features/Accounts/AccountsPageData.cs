using Modules.Init;

namespace Tirro.Accounts;

using Orvo.Core;

public sealed record AccountsPageData(IUserIdentity? Identity, string Page, bool OperationPending);

public sealed class AccountsPageEvents
{
    public SceneEvent OnClose { get; init; } = new();
    public SceneEvent OnSignUpWithEmail { get; init; } = new();
    public SceneEvent<string, string> OnSignupEmailCredentials { get; init; } = new();
    public SceneEvent OnLogInWithEmail { get; init; } = new();
    public SceneEvent<string, string> OnLoginEmailCredentials { get; init; } = new();
    public SceneEvent<string, string> OnReauthenticateWithEmailCredentials { get; init; } = new();
    public SceneEvent OnReauthenticateWithGoogle { get; init; } = new();
    public SceneEvent OnReauthenticateWithApple { get; init; } = new();
    public SceneEvent OnContinueWithGoogle { get; init; } = new();
    public SceneEvent OnContinueWithApple { get; init; } = new();
    public SceneEvent OnLogout { get; init; } = new();
    public SceneEvent OnDidLogIn { get; init; } = new();
    public SceneEvent OnStartAccountDelete { get; init; } = new();
    public SceneEvent OnDeleteAccount { get; init; } = new();
    public SceneEvent OnStartChangeEmail { get; init; } = new();
    public SceneEvent<string> OnForgotPassword { get; init; } = new();
    public SceneEvent<string> OnSetUserName { get; init; } = new();
    public SceneEvent<string> OnSetPassword { get; init; } = new();
}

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
        Data ?? throw new InvalidOperationException("The page has no model.");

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
