/*
 * Opens a sheet filled with the current name, waits until it closes, then stores the trimmed entry
 * through the signed-in user and reports success or failure in a toast.
 */
using Modules.Init;
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Lets the learner change their display name.</summary>
internal static class DisplayNameSheet
{
    private const string Save = "Save";
    private const int MaxLength = 60;

    public static void Ask() => AskAsync().LogErrors();

    private static async Task AskAsync()
    {
        var user = await ServiceManager.Get<IAuthenticatedUser>();
        var name = user.Value?.DisplayName ?? "";
        var answer = await SheetFrame.Show("Name", sheet =>
        {
            FormField field = new("What shall we call you?", "Your name", "user");
            field.Input.MaxCharacters = MaxLength;
            field.Input.Text = name;
            // The field exists only inside this callback, so the captured variable carries the
            // typed text out to the code after the sheet.
            field.Input.Changed.AddListener(typed => name = typed);
            field.Input.Object.Add(new TextFieldAutoFocuser());
            return [field.Object, Buttons.Primary(Save, () => sheet.Dismiss(Save))];
        });
        // Only the button answers with Save; trimming first means that "Ann " typed over "Ann"
        // counts as unchanged.
        if (answer != Save || name.Trim() == user.Value?.DisplayName)
            return;
        try
        {
            await user.SetDisplayNameAsync(name.Trim());
            ToastManager.Show("Your name was saved", position: ToastPosition.Bottom);
        }
        catch (Exception error)
        {
            var message = new ErrorMessageWrapper().Describe(error).Message;
            ErrorToasts.Show(message);
        }
    }
}
