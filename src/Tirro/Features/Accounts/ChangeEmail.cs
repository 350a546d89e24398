using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The panel for a new email address, typed twice, and the password.</summary>
public sealed class ChangeEmail : Behaviour
{
    private readonly FormField _email = AccountForm.BuildEmailField("New email");
    private readonly FormField _emailAgain = AccountForm.BuildEmailField("New email, once more");
    private readonly FormField _password = AccountForm.BuildPasswordField("Your password");
    private readonly SimpleAnimator _simpleAnimator;

    internal ChangeEmail(AuthenticationController controller)
    {
        Update = new()
        {
            AuthController = controller, PasswordField = _password.Input, NewEmailField = _email.Input,
            NewEmailConfirmField = _emailAgain.Input,
            // The password comes last, and the second address gets its check mark before that.
            PasswordValidatorRegex = ".*",
            OnValidInput = { _ => _email.IsValid = true }, OnInvalidInput = { _ => _email.IsValid = false },
            OnValidSecondInput = { _ => _emailAgain.IsValid = true },
            OnInvalidSecondInput = { _ => _emailAgain.IsValid = false },
            OnErrorAccountExists = { text => _email.Problem = text },
        };
        Form = new("Send me the link", Submit, _email, _emailAgain, _password);
        Panel = AccountRoutes.BuildPanel(
            "Change email", QuitPage, "Where can we write to you?",
            "We'll use the new address once you open the link we send there.", Form.Object);
        Panel.Add(this);
        Panel.Add(Update);
        _simpleAnimator = AccountRoutes.Animate(Panel);
        // Perhaps the first address was the wrong one of the two.
        _email.Input.Changed.AddListener(_ => _emailAgain.Problem = "");
    }

    /// <summary>Raised when the learner leaves the panel.</summary>
    public SceneEvent OnQuit { get; } = new();

    /// <summary>Checks what is typed, and changes the email address.</summary>
    internal AccountUpdateEmail Update { get; }

    internal AccountForm Form { get; }

    internal SceneObject Panel { get; }

    public void ShowPage()
    {
        // Clear what an earlier visit has left, above all the password.
        if (!Panel.Active)
        {
            foreach (var field in new[] { _email, _emailAgain, _password })
            {
                field.Input.Text = "";
                field.Problem = "";
            }
        }

        Panel.Active = true;
        _simpleAnimator.Appear();
    }

    public void QuitPage()
    {
        _simpleAnimator.Disappear(() => Panel.Active = false);
        AccountRoutes.FinishAt(AccountRoutes.Details);
        OnQuit.Raise();
    }

    private void Submit()
    {
        if (_email.Input.Text != _emailAgain.Input.Text)
            _emailAgain.Problem = "The two addresses differ. Which one is right?";
        else
            Update.UpdateEmail();
    }
}
