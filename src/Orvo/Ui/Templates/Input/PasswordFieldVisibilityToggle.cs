/*
 * Switches a text field between readable and hidden text, and colours the button's icon to match.
 * The wake step connects the button's click to ToggleVisibility, which calls SetVisible or
 * SetInvisible; both change the field through Show before they raise their event. The state is
 * read from the field's Content, not from a flag kept here.
 */
namespace Orvo.UI.Visual;

/// <summary>Shows and hides the password in a text field.</summary>
public sealed class PasswordFieldVisibilityToggle : Behaviour
{
    public required TextField InputField { get; init; }

    public required SimpleButton ToggleButton { get; init; }

    /// <summary>The colour while the password is visible.</summary>
    public Colour InactiveColor { get; init; }

    public Colour ActiveColor { get; init; }

    /// <summary>Whether the text field gets the focus back after the change.</summary>
    public bool ReactivateOnVisibilityChanged { get; init; } = true;

    public SceneEvent OnSetVisible { get; init; } = [];

    public SceneEvent OnSetInvisible { get; init; } = [];

    public void SetVisible()
    {
        Show(FieldContent.Standard, InactiveColor);
        OnSetVisible.Raise();
    }

    public void SetInvisible()
    {
        Show(FieldContent.Password, ActiveColor);
        OnSetInvisible.Raise();
    }

    public void ToggleVisibility()
    {
        // Any other kind of content stays as it is and raises no event, but the field can still
        // get the focus back.
        if (InputField.Content == FieldContent.Standard)
            SetInvisible();
        else if (InputField.Content == FieldContent.Password)
            SetVisible();
        if (ReactivateOnVisibilityChanged)
            ReactivateInputField();
    }

    public void ReactivateInputField() => InputField.Activate();

    protected override void WakeStep() => ToggleButton.OnClick.AddListener(ToggleVisibility);

    private void Show(FieldContent content, Colour colour)
    {
        InputField.Content = content;
        ToggleButton.Object.GetBelow<Icon>()?.Colour = colour;
    }
}
