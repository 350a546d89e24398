using Backend;
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>A form with text fields and one button. Enter presses the button, and an error is shown below its
/// field.</summary>
internal sealed class AccountForm
{
    private readonly IReadOnlyList<FormField> _fields;
    private readonly SimpleButton _button;
    private readonly Action _submit;
    private readonly AuthenticationPhaseFormatter _phaseFormatter = new()
    {
        Options =
        [
            (AuthenticationPhase.Login, "Checking your password"),
            (AuthenticationPhase.SignUp, "Making your account"),
            (AuthenticationPhase.ForgotPassword, "Sending the link"),
            (AuthenticationPhase.UpdateEmail, "Sending the link"),
        ],
        Fallback = "One moment",
    };
    private string _title;

    /// <summary>The empty field to which the last press of the button has moved the cursor, or null.</summary>
    private FormField? _missingField;

    public AccountForm(string title, Action submit, params IReadOnlyList<FormField> fields)
    {
        _title = title;
        _submit = submit;
        _fields = fields;
        var button = Buttons.Primary(title, Submit).With(_phaseFormatter);
        _button = button.GetOrAdd<SimpleButton>();
        foreach (var field in fields)
            field.Input.Object.Add(new KeepTextWhenKeyboardCloses());
        Object = new SceneObject("Form") { new VerticalGroup { Spacing = 16, ForceExpand = (true, false) } }
            .With(fields.Select(static field => field.Object))
            .With(new SceneObject("Room") { new LayoutElement { Preferred = new(-1, 4) } }, button);
    }

    public SceneObject Object { get; }

    private FormField? FirstEmptyField => _fields.FirstOrDefault(static line => line.Input.Text.Length == 0);

    public string Title
    {
        set
        {
            _title = value;
            _button.Text = value;
        }
    }

    /// <summary>Disables the button and shows the progress on it while an operation runs.</summary>
    public bool IsBusy
    {
        set
        {
            _button.Disabled = value;
            _phaseFormatter.SetValue(AuthenticationController.Instance.Phase);
            _button.Text = value ? _phaseFormatter.Value ?? "" : _title;
        }
    }

    /// <summary>Clears old errors, and moves the cursor to the first empty field.</summary>
    public void FocusFirstEmpty()
    {
        foreach (var field in _fields)
            field.Problem = "";
        FirstEmptyField?.Input.Activate();
    }

    /// <summary>Shows an error below the field that has caused it, or below the last one.</summary>
    /// <param name="code">The <see cref="CloudError"/> as a number.</param>
    public void ShowError(string reason, int code)
    {
        var field = (CloudError)code switch
        {
            CloudError.NotFound or CloudError.InvalidEmail or CloudError.EmailInUse or CloudError.CredentialInUse =>
                _fields.FirstOrDefault(static field => !field.IsSecret),
            CloudError.WrongPassword => _fields.FirstOrDefault(static field => field.IsSecret),
            _ => null,
        } ?? _fields[^1];
        foreach (var other in _fields)
            other.Problem = other == field ? reason : "";
        field.Input.Activate();
        field.Input.SelectAll();
    }

    public static FormField BuildEmailField(string title = "Email")
    {
        FormField field = new(title, "name@example.com", "mail");
        field.Input.Object.Add(new TrimInput());
        return field;
    }

    public static FormField BuildPasswordField(string title = "Password", SceneObject? link = null) =>
        new(title, icon: "lock", content: FieldContent.Password, link: link);

    /// <summary>Submits the form. The first press with an empty field only moves the cursor there.</summary>
    private void Submit()
    {
        if (FirstEmptyField is { } empty && empty != _missingField)
        {
            _missingField = empty;
            empty.Input.Activate();
            return;
        }

        _missingField = null;
        _submit();
    }
}
