using Orvo.UI.Visual;

namespace Tirro.Onboarding;

/// <summary>The button of an answer. It tells its question whether the answer is selected.</summary>
public sealed class OnboardingButton : SimpleButton
{
    private const float ColourSeconds = 0.25f;

    public OnboardingStep? Step { get; set; }

    public TextLabel? SelectionText { get; set; }

    /// <summary>The background of the answer, which changes its colour.</summary>
    public Graphic? ButtonColor { get; set; }

    /// <summary>Shown while the answer is selected, in place of <see cref="CheckmarkHolder"/>.</summary>
    public SceneObject? Checkmark { get; set; }

    /// <summary>The empty ring in which the check mark appears.</summary>
    public Graphic? CheckmarkHolder { get; set; }

    /// <summary>The stored value, if it differs from the text.</summary>
    public string OverrideValue { get; set; } = "";

    public bool IsSelected { get; private set; }

    public string TextValue => OverrideValue.Length > 0 ? OverrideValue : SelectionText?.Text ?? "";

    /// <summary>Toggles the answer. If only one can be chosen, a second click keeps it selected.</summary>
    public void ToggleSelection()
    {
        if (IsSelected && Step is { MultiSelect: true })
            DeSelect();
        else
            Select();
    }

    public void Select()
    {
        SetSelected(true);
        Step?.SelectValue(TextValue);
    }

    /// <summary>Shows the answer as selected, without telling its question.</summary>
    public void ShowSelected() => SetSelected(true);

    public void DeSelect()
    {
        SetSelected(false);
        Step?.DeSelectValue(TextValue);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        OnClick.AddListener(ToggleSelection);
    }

    protected override void DisableStep()
    {
        OnClick.RemoveListener(ToggleSelection);
        base.DisableStep();
    }

    private void SetSelected(bool isSelected)
    {
        IsSelected = isSelected;
        ButtonColor?.TweenColour(ColorStyler.GetColor(isSelected ? "surface-success" : "blue/50"), ColourSeconds);
        if (Checkmark is null)
            return;
        Checkmark.Active = isSelected;
        CheckmarkHolder?.Enabled = !isSelected;
    }
}
