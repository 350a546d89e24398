using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The steps of the account's page, of which one is shown. Those that follow from another can't be opened
/// alone.</summary>
internal sealed class AccountPanels
{
    private const string Inbox = "Check your inbox";

    private readonly AccountsPageViewContent _content;
    private readonly Func<string> _code;
    private readonly DetailsPanel _details;
    private readonly ForgotPassword _forgotPassword = new();
    private readonly ChangeEmail _changeEmail = new(AuthenticationController.Instance);
    private readonly NewPassword _newPassword = new();
    private readonly AccountsResultPage _result = new();
    private SceneObject? _shown;
    private AccountForm? _form;
    private Action? _afterResult;

    /// <summary>What is shown belongs to somebody's account.</summary>
    private bool _isOwn;

    /// <summary>The password was right a moment ago.</summary>
    private bool _isProven;

    public AccountPanels(AccountsPageViewContent content, Func<string> code)
    {
        (_content, _code) = (content, code);
        SignIn = new(content);
        _details = new(content);
        Deletion = new(content.SubmitEmailReauthentication, content.OnDeleteAccount);
        _forgotPassword.OnSendPasswordResetEmail.Add(content.SubmitForgotPassword);
        _result.OnFadeComplete.Add(GoOn);
        Selects =
        [
            On(AccountSteps.LoginEmail, () => ShowSignIn(isNew: false)),
            On(AccountSteps.SignupEmail, () => ShowSignIn(isNew: true)),
            On(AccountSteps.ForgotPassword, ShowForgotPassword),
            On(AccountSteps.ResetPassword, () => Show(_newPassword.Panel, _newPassword.Reset(_code()))),
            On(AccountSteps.Details, () => ShowOwn(_details.Panel, null)),
            On(AccountSteps.ChangePassword, () => ShowOwn(_newPassword.Panel, _newPassword.Change(Email))),
            On(AccountSteps.ChangeEmail, ShowChangeEmail),
            On(AccountSteps.ChangeEmailReauthOK, ContinueChangeOfEmail),
            On(AccountSteps.DeleteAccount, ShowDeletion),
            On(AccountSteps.DeleteReauthOK, ShowLastQuestion),
        ];
    }

    public IReadOnlyList<PageSelectEvent> Selects { get; }

    public SignInPanel SignIn { get; }

    public AccountDeletionBehaviour Deletion { get; }

    private string Email => _content.Value.Identity?.Email ?? "";

    public SceneObject Build() => new("Account")
    {
        RectNode.Fill(), _content, SignIn.Object, _details.Panel, _forgotPassword.Panel, _changeEmail.Panel,
        _newPassword.Panel, Deletion.Panel, _result.Result,
    };

    public void ShowPending(bool isPending) => _form?.IsBusy = isPending;

    public void Fail(string reason, int code)
    {
        if (_form is not null)
            _form.Fail(reason, code);
        else
            ErrorToasts.Tell(reason);
    }

    public void Prove() => _isProven = true;

    public void ContinueChangeOfEmail()
    {
        if (_changeEmail.Update.IsChangePending)
            _changeEmail.Update.OnContinueEmailUpdate();
        else
            LeadOn(AccountSteps.Details);
    }

    /// <summary>A link may name a step that there is not, or none.</summary>
    public void FindWay(string page)
    {
        if (!Selects.Any(select => select.Id == page))
            LeadOn(AccountSteps.Details);
    }

    /// <summary>One that arrives on this computer shows itself, but only to its owner.</summary>
    public void ShowResetMail(string email)
    {
        if (AccountSteps.AreOnServer)
            Tell(
                Inbox, $"A link is on its way to {email}. It lets you choose a new password.", RouterSingleton.GoBack);
        else if (AccountNotices.HasShownMailTo(email))
            RouterSingleton.GoBack();
        else
            Tell(
                "Look into your own Tirro", "Your link is there, where you were logged in on this computer.",
                RouterSingleton.GoBack);
    }

    public void ShowChangeMail(string email)
    {
        if (AccountSteps.AreOnServer)
            Tell(
                Inbox, "A link is on its way to your new address. Until you open it, we keep the old one.",
                _changeEmail.QuitPage);
        else
            _changeEmail.QuitPage();
    }

    /// <summary>The account has gone, as by a new password on another device. Whoever leaves by themselves is led on
    /// anyway.</summary>
    public void LeaveToOwner(bool hasAccount)
    {
        // Whoever comes to this form after them finds it on the screen.
        if (hasAccount)
            SignIn.ForgetSecret();
        if (!hasAccount && _isOwn && !AuthenticationController.Instance.Value.Pending)
            LeadOn(AccountSteps.SignupEmail);
    }

    private static PageSelectEvent On(string id, Action shown) => new(id, new() { shown });

    /// <summary>The page is still being opened.</summary>
    private static void LeadOn(string step) => RouterSingleton.Arrival.Then(() => AccountSteps.Replace(step));

    private void GoOn()
    {
        var then = _afterResult;
        _afterResult = null;
        then?.Invoke();
    }

    private void Tell(string title, string words, Action then)
    {
        _afterResult = then;
        _result.Present(title, words);
    }

    private void Show(SceneObject panel, AccountForm? form)
    {
        // The learner was quicker, perhaps by the link of the mail.
        if (_afterResult is not null)
        {
            _afterResult = null;
            _result.FinishAnim();
        }

        _isOwn = false;
        if (_shown != panel)
            _shown?.Active = false;
        (_shown, _form) = (panel, form);
        panel.Active = true;
        ShowPending(_content.Value.OperationPending);
    }

    /// <summary>For those who have an account.</summary>
    private void ShowOwn(SceneObject panel, AccountForm? form)
    {
        if (Email.Length == 0)
        {
            LeadOn(AccountSteps.SignupEmail);
            return;
        }

        Show(panel, form);
        _isOwn = true;
    }

    private void ShowSignIn(bool isNew)
    {
        if (Email.Length > 0)
        {
            LeadOn(AccountSteps.Details);
            return;
        }

        SignIn.Show(isNew);
        Show(SignIn.Object, SignIn.Form);
    }

    private void ShowForgotPassword()
    {
        _forgotPassword.Show(SignIn.Address);
        Show(_forgotPassword.Panel, _forgotPassword.Form);
    }

    private void ShowChangeEmail()
    {
        if (Email.Length > 0)
            _changeEmail.ShowPage();
        ShowOwn(_changeEmail.Panel, _changeEmail.Form);
    }

    private void ShowDeletion()
    {
        Deletion.Password.Input.Text = "";
        if (Email.Length > 0)
            Deletion.OpenPanel(AccountSteps.DeleteAccount);
        ShowOwn(Deletion.Panel, Deletion.Form);
    }

    /// <summary>A link alone asks nobody for their password.</summary>
    private void ShowLastQuestion()
    {
        if (!_isProven)
        {
            LeadOn(AccountSteps.DeleteAccount);
            return;
        }

        // Whoever comes back to the question proves it anew.
        _isProven = false;
        Deletion.OpenPanel(AccountSteps.DeleteReauthOK);
        ShowOwn(Deletion.Panel, null);
    }
}
