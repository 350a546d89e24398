using System.Text.RegularExpressions;

namespace Orvo.UI.Visual;

/// <summary>Changes the typed text to an allowed form.</summary>
public sealed class TextFieldConstraints : Behaviour
{
    private readonly Action<string> _process;

    public TextFieldConstraints() => _process = ProcessTextField;

    public enum TextConstraint
    {
        None,
        UpperCase,
        LowerCase,
    }

    public required TextField InputField { get; set; }

    public TextConstraint Constraint { get; set; }

    public string PatternToRemove { get; set; } = "";

    public string ReplaceWith { get; set; } = "";

    public void ProcessTextField(string text)
    {
        // An earlier listener may have changed the text meanwhile.
        text = InputField.Text;
        text = Constraint switch
        {
            TextConstraint.None => text,
            TextConstraint.UpperCase => text.ToUpperInvariant(),
            TextConstraint.LowerCase => text.ToLowerInvariant(),
            _ => throw new ArgumentOutOfRangeException(nameof(Constraint), Constraint, "No such constraint."),
        };
        InputField.Text = PatternToRemove.Length > 0 ? Regex.Replace(text, PatternToRemove, ReplaceWith) : text;
    }

    protected override void EnableStep() => InputField.Changed.AddListener(_process);

    protected override void DisableStep() => InputField.Changed.RemoveListener(_process);
}

/// <summary>Raises events that say whether the typed text is valid.</summary>
public sealed class TextFieldValidator : Behaviour
{
    private readonly Action<string> _validate;

    public TextFieldValidator() => _validate = PerformValidation;

    public required TextField InputField { get; set; }

    public string ValidatorRegex { get; set; } = "";

    public SceneEvent<string> OnInvalidInput { get; init; } = new();

    public SceneEvent<string> OnValidInput { get; init; } = new();

    /// <summary>Validates the field's current text, since an earlier listener may have changed it.</summary>
    public void PerformValidation(string value)
    {
        value = InputField.Text;
        var match = Regex.Match(value, ValidatorRegex);
        (match.Success && match.Value == value ? OnValidInput : OnInvalidInput).Raise(value);
    }

    protected override void EnableStep()
    {
        InputField.Changed.AddListener(_validate);
        PerformValidation(InputField.Text);
    }

    protected override void DisableStep() => InputField.Changed.RemoveListener(_validate);
}
