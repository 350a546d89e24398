/*
 * Builds the form for a new password in two variants, which differ in their fields and in the
 * controller call that saves. Both go through Build, which swaps the new step into Panel and
 * returns the form. Panel itself starts inactive, and nothing here activates it.
 */
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The panel for a new password, either with the current one or with the code from a mail.</summary>
internal sealed class NewPassword
{
    private const string Advice = "At least six characters. A short sentence is easy to remember and hard to guess.";

    public SceneObject Panel { get; } = new("Choice", active: false) { RectNode.Fill() };

    public AccountForm Change(string email)
    {
        var present = AccountForm.Password("Your current password");
        var chosen = AccountForm.Password("New password");
        // The fields are read when the form is submitted, not when it is built.
        return Build("Change password", present, chosen, () =>
            AuthenticationController.Instance.ChangePasswordAsync(email, present.Input.Text, chosen.Input.Text));
    }

    public AccountForm Reset(string code)
    {
        var chosen = AccountForm.Password("New password");
        return Build("Password", null, chosen, () =>
            AuthenticationController.Instance.ResetPasswordAsync(code, chosen.Input.Text));
    }

    private AccountForm Build(string title, FormField? present, FormField chosen, Func<Task> save)
    {
        AccountForm form = new("Save", () => save().LogErrors(), present is null ? [chosen] : [present, chosen]);
        var step = AccountRoutes.Build(title, RouterSingleton.GoBack, "Choose a new password", Advice, form.Object);
        step.Active = true;
        // Must come before Add, or the new step would go too.
        Panel.DestroyChildren();
        Panel.Add(step);
        return form;
    }
}
