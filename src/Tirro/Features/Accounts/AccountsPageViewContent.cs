using Backend;

namespace Tirro.Accounts;

/// <summary>An event that is raised when the page with this id is shown.</summary>
public sealed record PageSelectEvent(string Id, SceneEvent OnNavigateTo);

/// <summary>An event that is raised for errors with one of these codes.</summary>
public sealed record ErrorEvent(IReadOnlyList<int> Error, SceneEvent OnError);

/// <summary>Turns what the learner does on the account's page into events, and shows the results. Each visit has a new
/// instance.</summary>
public sealed class AccountsPageViewContent : AccountsPageLink.Content
{
    private readonly AccountPanels _panels;

    /// <param name="code">Returns the code from the link that has opened the page, or "" if it has none.</param>
    internal AccountsPageViewContent(Func<string> code)
    {
        _panels = new(this, code);
        PageSelects = _panels.PageSelects;
        // The account already has this way to sign in, so the learner is done.
        Errors =
        [
            new(
                [(int)CloudError.ProviderAlreadyLinked],
                new() { static () => AccountRoutes.FinishAt(AccountRoutes.Details) }),
        ];
        OnPageSelect.Add(_panels.RedirectIfUnknown);
        OnPendingOperation.Add(_panels.ShowPending);
        OnUserAuthenticationStatus.Add(_panels.CloseAccountPanels);
        OnForgotPasswordEmailSent.Add(_panels.ShowResetMail);
        OnEmailChanged.Add(_panels.ShowChangeMail);
        Content = _panels.Build();
    }

    /// <summary>Further components that show the signed-in user.</summary>
    public IReadOnlyList<IdentityViewModelComponent> IdentityComponents { get; init; } = [];

    /// <summary>Further components that show the name of the step.</summary>
    public IReadOnlyList<StringViewModelComponent> SubPageComponents { get; init; } = [];
    public IReadOnlyList<PageSelectEvent> PageSelects { get; }
    public IReadOnlyList<ErrorEvent> Errors { get; }

    /// <summary>Raised with the message for the learner when any operation has failed.</summary>
    public SceneEvent<string> OnLoginFailureEvent { get; } = new();
    public SceneEvent<bool> OnPendingOperation { get; } = new();

    /// <summary>Raised with the email address to which the link was sent.</summary>
    public SceneEvent<string> OnForgotPasswordEmailSent { get; } = new();
    public SceneEvent<string> OnEmailChanged { get; } = new();

    /// <summary>Raised with whether the signed-in user has an email address.</summary>
    public SceneEvent<bool> OnUserAuthenticationStatus { get; } = new();

    /// <summary>Raised with the step that is shown, and again when its form is sent.</summary>
    public SceneEvent<string> OnPageSelect { get; } = new();

    internal SceneObject Content { get; }

    public void OnClose() => SceneData.OnClose.Raise();

    public void OnSignUpWithEmail() => BeginOperation(SceneData.OnSignUpWithEmail.Raise);

    public void OnLogInWithEmail() => BeginOperation(SceneData.OnLogInWithEmail.Raise);

    public void OnLogInWithGoogle() => BeginOperation(SceneData.OnContinueWithGoogle.Raise);

    public void OnLogInWithApple() => BeginOperation(SceneData.OnContinueWithApple.Raise);

    public void OnLogOut() => BeginOperation(SceneData.OnLogout.Raise);

    public void OnDidLogIn() => BeginOperation(SceneData.OnDidLogIn.Raise);

    public void OnStartAccountDelete() => BeginOperation(SceneData.OnStartAccountDelete.Raise);

    public void OnDeleteAccount() => BeginOperation(SceneData.OnDeleteAccount.Raise);

    public void OnStartChangeEmail() => BeginOperation(SceneData.OnStartChangeEmail.Raise);

    public void OnForgotPassword(string email) => BeginOperation(() => SceneData.OnForgotPassword.Raise(email));

    public void SubmitForgotPassword(string email) => OnForgotPassword(email);

    /// <summary>Reports the typed email address. A field can still change while the page closes, and then there is no
    /// model.</summary>
    public void SetUsername(string text)
    {
        if (HasModel)
            SceneData.OnSetUserName.Raise(text);
    }

    public void SetPassword(string text)
    {
        if (HasModel)
            SceneData.OnSetPassword.Raise(text);
    }

    public void SubmitEmailLogin()
    {
        OnPageSelect.Raise(AccountRoutes.LoginEmail);
        SceneData.OnLoginEmailCredentials.Raise(_panels.SignIn.Email, _panels.SignIn.Password);
    }

    public void SubmitEmailSignup()
    {
        OnPageSelect.Raise(AccountRoutes.SignupEmail);
        SceneData.OnSignupEmailCredentials.Raise(_panels.SignIn.Email, _panels.SignIn.Password);
    }

    /// <summary>Checks the password of the signed-in user.</summary>
    public void SubmitEmailReauthentication() => SceneData.OnReauthenticateWithEmailCredentials.Raise(
        Value.Identity?.Email ?? "", _panels.Deletion.Password.Input.Text);

    public void SubmitGoogleReauthentication() => SceneData.OnReauthenticateWithGoogle.Raise();

    public void SubmitAppleReauthentication() => SceneData.OnReauthenticateWithApple.Raise();

    /// <summary>Runs an action, unless another operation on the account is running.</summary>
    public void BeginOperation(Action? action)
    {
        if (!Value.OperationPending)
            action?.Invoke();
    }

    public void ForgotPasswordEmailSent(string email) => OnForgotPasswordEmailSent.Raise(email);

    public void EmailChanged(string email) => OnEmailChanged.Raise(email);

    /// <summary>Continues to delete the account or to change its email address, after the password has been
    /// checked.</summary>
    public void DeleteAccountOrChangeEmail()
    {
        switch (Value.Page)
        {
            case AccountRoutes.ChangeEmail:
                // Both steps show the same form, so Back has to leave it at once.
                AccountRoutes.Replace(AccountRoutes.ChangeEmailReauthOK);
                break;
            // Another try after the mail couldn't be sent.
            case AccountRoutes.ChangeEmailReauthOK:
                _panels.ContinueChangeOfEmail();
                break;
            case AccountRoutes.DeleteAccount:
                _panels.MarkReauthenticated();
                AccountRoutes.Open(AccountRoutes.DeleteReauthOK);
                break;
        }
    }

    public void OnLoginFailure(string reason, int code)
    {
        OnLoginFailureEvent.Raise(reason);
        _panels.ShowError(reason, code);
        foreach (var handler in Errors)
        {
            if (handler.Error.Contains(code))
                handler.OnError.Raise();
        }
    }

    public void NavigateToPage(string page)
    {
        OnPageSelect.Raise(page);
        PageSelects.FirstOrDefault(select => select.Id == page)?.OnNavigateTo.Raise();
    }

    protected override void StartStep()
    {
        base.StartStep();
        var identity = this.Cursor(static data => data.Identity);
        SubscribeUntilDestroy(identity, user => OnUserAuthenticationStatus.Raise(!string.IsNullOrEmpty(user?.Email)));
        foreach (var component in IdentityComponents)
            component.Observable = identity;
        SubscribeUntilDestroy(this.Cursor(static data => data.OperationPending), OnPendingOperation.Raise);
        var page = this.Cursor(static string? (data) => data.Page);
        SubscribeUntilDestroy(page, id => NavigateToPage(id ?? ""));
        foreach (var component in SubPageComponents)
            component.Observable = page;
    }
}
