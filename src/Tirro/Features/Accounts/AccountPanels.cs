using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The panels of the account's page, one of which is shown. A panel that needs an earlier step, such as a
/// password, can't be opened by its URL alone.</summary>
internal sealed class AccountPanels
{
    private const string Inbox = "Check your inbox";

    private readonly AccountsPageViewContent _content;
    private readonly Func<string> _getCode;
    private readonly AccountDetailsPanel _details;
    private readonly ForgotPassword _forgotPassword = new();
    private readonly ChangeEmail _changeEmail = new(AuthenticationController.Instance);
    private readonly NewPasswordPanel _newPassword = new();
    private readonly AccountsResultPage _result = new();
    private SceneObject? _activePanel;
    private AccountForm? _activeForm;

    /// <summary>Called when the success message is over. Null while none is shown.</summary>
    private Action? _afterResult;

    /// <summary>Whether the panel on the screen needs an account.</summary>
    private bool _needsAccount;

    /// <summary>Whether the learner has just entered the right password.</summary>
    private bool _isReauthenticated;

    public AccountPanels(AccountsPageViewContent content, Func<string> code)
    {
        _content = content;
        _getCode = code;
        SignIn = new(content);
        _details = new(content);
        Deletion = new(content.SubmitEmailReauthentication, content.OnDeleteAccount);
        _forgotPassword.OnSendPasswordResetEmail.Add(content.SubmitForgotPassword);
        _result.OnFadeComplete.Add(CloseResult);
        PageSelects =
        [
            CreateSelectEvent(AccountRoutes.LoginEmail, () => ShowSignIn(isSignUp: false)),
            CreateSelectEvent(AccountRoutes.SignupEmail, () => ShowSignIn(isSignUp: true)),
            CreateSelectEvent(AccountRoutes.ForgotPassword, ShowForgotPassword),
            CreateSelectEvent(
                AccountRoutes.ResetPassword, () => Show(_newPassword.Panel, _newPassword.BuildResetForm(_getCode()))),
            CreateSelectEvent(AccountRoutes.Details, () => ShowForAccount(_details.Panel, null)),
            CreateSelectEvent(
                AccountRoutes.ChangePassword,
                () => ShowForAccount(_newPassword.Panel, _newPassword.BuildChangeForm(Email))),
            CreateSelectEvent(AccountRoutes.ChangeEmail, ShowChangeEmail),
            CreateSelectEvent(AccountRoutes.ChangeEmailReauthOK, ContinueChangeOfEmail),
            CreateSelectEvent(AccountRoutes.DeleteAccount, ShowDeletion),
            CreateSelectEvent(AccountRoutes.DeleteReauthOK, ShowLastConfirmation),
        ];
    }

    public IReadOnlyList<PageSelectEvent> PageSelects { get; }

    public SignInPanel SignIn { get; }

    public AccountDeletionBehaviour Deletion { get; }

    private string Email => _content.Value.Identity?.Email ?? "";

    public SceneObject Build() => new("Account")
    {
        RectNode.Fill(), _content, SignIn.Object, _details.Panel, _forgotPassword.Panel, _changeEmail.Panel,
        _newPassword.Panel, Deletion.Panel, _result.Panel,
    };

    public void ShowPending(bool isPending) => _activeForm?.IsBusy = isPending;

    public void ShowError(string reason, int code)
    {
        if (_activeForm is not null)
            _activeForm.ShowError(reason, code);
        else
            ErrorToasts.Show(reason);
    }

    public void MarkReauthenticated() => _isReauthenticated = true;

    /// <summary>Changes the email address after the password was checked. If no change is pending, it opens the
    /// account's details.</summary>
    public void ContinueChangeOfEmail()
    {
        if (_changeEmail.Update.IsChangePending)
            _changeEmail.Update.OnContinueEmailUpdate();
        else
            GoToStep(AccountRoutes.Details);
    }

    /// <summary>Opens the account's details if the URL names no step, or one that doesn't exist.</summary>
    public void RedirectIfUnknown(string page)
    {
        if (!PageSelects.Any(select => select.Id == page))
            GoToStep(AccountRoutes.Details);
    }

    /// <summary>Says where the mail with the reset link is: in the inbox, or in a popup on this computer, which only
    /// its owner sees.</summary>
    public void ShowResetMail(string email)
    {
        if (AccountRoutes.AreAccountsOnServer)
        {
            ShowResult(
                Inbox, $"A link is on its way to {email}. It lets you choose a new password.", RouterSingleton.GoBack);
        }
        else if (AccountNotices.HasShownMailTo(email))
        {
            RouterSingleton.GoBack();
        }
        else
        {
            ShowResult(
                "Look into your own Tirro", "Your link is there, where you were logged in on this computer.",
                RouterSingleton.GoBack);
        }
    }

    /// <summary>Tells the learner to look for the mail that confirms the new email address.</summary>
    public void ShowChangeMail(string email)
    {
        if (AccountRoutes.AreAccountsOnServer)
        {
            ShowResult(
                Inbox, "A link is on its way to your new address. Until you open it, we keep the old one.",
                _changeEmail.QuitPage);
        }
        else
        {
            _changeEmail.QuitPage();
        }
    }

    /// <summary>Closes panels that need an account if it is gone, for example after a new password on another device.
    /// After a log-out, the page changes by itself.</summary>
    public void CloseAccountPanels(bool hasAccount)
    {
        // The next learner would find the password in the form.
        if (hasAccount)
            SignIn.ClearPassword();
        if (!hasAccount && _needsAccount && !AuthenticationController.Instance.Value.Pending)
            GoToStep(AccountRoutes.SignupEmail);
    }

    private static PageSelectEvent CreateSelectEvent(string id, Action onShown) => new(id, new() { onShown });

    /// <summary>Waits for the page to open, and then goes to another step.</summary>
    private static void GoToStep(string step) =>
        RouterSingleton.LatestNavigation.Then(() => AccountRoutes.Replace(step));

    private void CloseResult()
    {
        var then = _afterResult;
        _afterResult = null;
        then?.Invoke();
    }

    private void ShowResult(string title, string text, Action then)
    {
        _afterResult = then;
        _result.Present(title, text);
    }

    private void Show(SceneObject panel, AccountForm? form)
    {
        // The learner has gone on before the message was over.
        if (_afterResult is not null)
        {
            _afterResult = null;
            _result.FinishAnim();
        }

        _needsAccount = false;
        if (_activePanel != panel)
            _activePanel?.Active = false;
        _activePanel = panel;
        _activeForm = form;
        panel.Active = true;
        ShowPending(_content.Value.OperationPending);
    }

    /// <summary>Shows a panel that needs an account, or the sign-up without one.</summary>
    private void ShowForAccount(SceneObject panel, AccountForm? form)
    {
        if (Email.Length == 0)
        {
            GoToStep(AccountRoutes.SignupEmail);
            return;
        }

        Show(panel, form);
        _needsAccount = true;
    }

    private void ShowSignIn(bool isSignUp)
    {
        if (Email.Length > 0)
        {
            GoToStep(AccountRoutes.Details);
            return;
        }

        var hasReturned = _activePanel is not null && _activePanel != SignIn.Object;
        SignIn.Show(isSignUp);
        Show(SignIn.Object, SignIn.Form);
        if (hasReturned)
            SignIn.ClearAndFocus();
    }

    private void ShowForgotPassword()
    {
        _forgotPassword.Show(SignIn.Email);
        Show(_forgotPassword.Panel, _forgotPassword.Form);
    }

    private void ShowChangeEmail()
    {
        if (Email.Length > 0)
            _changeEmail.ShowPage();
        ShowForAccount(_changeEmail.Panel, _changeEmail.Form);
    }

    private void ShowDeletion()
    {
        Deletion.Password.Input.Text = "";
        if (Email.Length > 0)
            Deletion.OpenPanel(AccountRoutes.DeleteAccount);
        ShowForAccount(Deletion.Panel, Deletion.Form);
    }

    /// <summary>Shows the last confirmation, if the password was entered just before. A link alone isn't
    /// enough.</summary>
    private void ShowLastConfirmation()
    {
        if (!_isReauthenticated)
        {
            GoToStep(AccountRoutes.DeleteAccount);
            return;
        }

        // Coming back to the confirmation needs the password again.
        _isReauthenticated = false;
        Deletion.OpenPanel(AccountRoutes.DeleteReauthOK);
        ShowForAccount(Deletion.Panel, null);
    }
}
