using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>Lets the learner select an option, in both orientations. The button to continue is disabled until one is
/// selected.</summary>
public sealed class StrumStartSelection : Behaviour
{
    /// <summary>A mark for each option. Only that of the selected one is visible.</summary>
    public required IReadOnlyList<SceneObject> SelectButtons { get; init; }
    public required IReadOnlyList<SceneObject> SelectButtonsLandscape { get; init; }

    /// <summary>Visible once an option is selected.</summary>
    public required SimpleButton ContinueButton { get; init; }
    public required SimpleButton ContinueButtonLandscape { get; init; }

    /// <summary>Replaces <see cref="ContinueButton"/> until an option is selected.</summary>
    public required SimpleButton ContinueButtonInactive { get; init; }
    public required SimpleButton ContinueButtonLandscapeInactive { get; init; }

    public void SelectButton(int index)
    {
        ResetSelection();
        SelectButtons[index].Active = SelectButtonsLandscape[index].Active = true;
        ActivateContinueButton();
    }

    public void ResetSelection()
    {
        foreach (var mark in SelectButtons.Concat(SelectButtonsLandscape))
            mark.Active = false;
    }

    public void ActivateContinueButton()
    {
        ShowContinueButton(SelectButtons, ContinueButton, ContinueButtonInactive);
        ShowContinueButton(SelectButtonsLandscape, ContinueButtonLandscape, ContinueButtonLandscapeInactive);
    }

    protected override void StartStep()
    {
        ResetSelection();
        ActivateContinueButton();
    }

    private static void ShowContinueButton(
        IReadOnlyList<SceneObject> marks, SimpleButton enabledButton, SimpleButton disabledButton)
    {
        enabledButton.Object.Active = marks.Any(static mark => mark.ActiveInTree);
        disabledButton.Object.Active = !enabledButton.Object.Active;
    }
}
