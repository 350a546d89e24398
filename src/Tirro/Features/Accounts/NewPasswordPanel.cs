/*
 * Offers two forms for choosing a password: one asks for the current password as well, the other
 * relies on a code. Each passes its fields and a save callback to Build, which puts the finished
 * step into the shared Panel in place of the last one.
 */
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The panel for a new password, either with the current one or with the code from a mail.</summary>
internal sealed class NewPasswordPanel
{
    private const string Advice = "At least six characters. A short sentence is easy to remember and hard to guess.";

    public SceneObject Panel { get; } = new("Choice", active: false) { RectNode.Fill() };

    public AccountForm BuildChangeForm(string email)
    {
        var currentPassword = AccountForm.BuildPasswordField("Your current password");
        var newPassword = AccountForm.BuildPasswordField("New password");
        return Build("Change password", currentPassword, newPassword, () =>
            AuthenticationController.Instance.ChangePasswordAsync(
                email, currentPassword.Input.Text, newPassword.Input.Text));
    }

    public AccountForm BuildResetForm(string code)
    {
        var newPassword = AccountForm.BuildPasswordField("New password");
        return Build("Password", null, newPassword, () =>
            AuthenticationController.Instance.ResetPasswordAsync(code, newPassword.Input.Text));
    }

    private AccountForm Build(string title, FormField? currentPassword, FormField newPassword, Func<Task> save)
    {
        // A reset passes null and so gets a single field; otherwise the current password comes
        // first. Errors of the save task are logged, as nothing awaits it.
        AccountForm form = new(
            "Save", () => save().LogErrors(), currentPassword is null ? [newPassword] : [currentPassword, newPassword]);
        var step = AccountRoutes.BuildPanel(
            title, RouterSingleton.GoBack, "Choose a new password", Advice, form.Object);
        step.Active = true;
        // Clears the earlier step, so that changing and resetting in turn don't pile up forms.
        Panel.DestroyChildren();
        Panel.Add(step);
        return form;
    }
}
