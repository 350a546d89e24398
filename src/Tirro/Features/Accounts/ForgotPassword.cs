/*
 * Collects an email address and raises it through OnSendPasswordResetEmail; the sending is up to
 * the listeners. The constructor builds the form into a panel and attaches this behaviour to it.
 * Show and QuitFlow then animate that same panel in and out.
 */
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The panel that sends a link for choosing a new password.</summary>
public sealed class ForgotPassword : Behaviour
{
    private readonly FormField _forgotPasswordInputField = AccountForm.BuildEmailField();
    private readonly SimpleAnimator _simpleAnimator;

    internal ForgotPassword()
    {
        Form = new("Send me a link", SendPasswordResetEmail, _forgotPasswordInputField);
        Panel = AccountRoutes.BuildPanel(
            "Password", QuitFlow, "It happens to everybody",
            "Tell us your address. We send you a link, and there you choose a new password.", Form.Object);
        Panel.Add(this);
        _simpleAnimator = AccountRoutes.Animate(Panel);
    }

    public SceneEvent<string> OnSendPasswordResetEmail { get; } = new();

    internal AccountForm Form { get; }

    internal SceneObject Panel { get; }

    /// <summary>Shows the panel with the email address that was typed at sign-in.</summary>
    public void Show(string email)
    {
        _forgotPasswordInputField.Input.Text = email;
        Show();
    }

    public void Show()
    {
        Panel.Active = true;
        _simpleAnimator.Appear();
    }

    public void QuitFlow()
    {
        // The panel is switched off only in the callback given to Disappear, but the route goes
        // back without waiting for it.
        _simpleAnimator.Disappear(() => Panel.Active = false);
        RouterSingleton.GoBack();
    }

    /// <summary>
    /// Trimmed, since a pasted address easily brings spaces along.
    /// </summary>
    public void SendPasswordResetEmail() => OnSendPasswordResetEmail.Raise(_forgotPasswordInputField.Input.Text.Trim());
}
