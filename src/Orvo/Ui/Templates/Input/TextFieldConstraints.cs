using System.Text.RegularExpressions;

namespace Orvo.UI.Visual;

/// <summary>Keeps what is typed in a certain form.</summary>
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

/// <summary>Tells whether what is typed is of the expected form, as a whole.</summary>
public sealed class TextFieldValidator : Behaviour
{
    private readonly Action<string> _validate;

    public TextFieldValidator() => _validate = PerformValidation;

    public required TextField InputField { get; set; }

    public string ValidatorRegex { get; set; } = "";

    public SceneEvent<string> OnInvalidInput { get; init; } = new();

    public SceneEvent<string> OnValidInput { get; init; } = new();

    /// <summary>What the field holds by now: whoever heard of the change first may have changed it once more.</summary>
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
