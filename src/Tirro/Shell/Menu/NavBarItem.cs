using Orvo.UI.Visual;

namespace Tirro.Shell;

/// One button of the bar that leads to the first pages. Its selected look fades in over the other.
public sealed class NavBarItem : Behaviour
{
    private Group? _selectedGroup;
    private Tween? _currentTween;
    private bool _isSelected;

    /// Fragments of the addresses that belong to this button.
    public IReadOnlyList<string> BaseRoute { get; init; } = [];

    public SceneObject? SelectedGraphic { get; init; }

    public float AnimationDuration { get; init; } = 0.4f;

    public void SetHighlight(bool selected)
    {
        if (_selectedGroup is not { } group || selected == _isSelected)
            return;
        _currentTween?.Kill();
        _isSelected = selected;
        _currentTween = group.TweenFloat(() => group.Alpha, alpha => group.Alpha = alpha, selected ? 1 : 0, AnimationDuration)
            .Ease(Ease.OutCubic).Unscaled();
    }

    protected override void WakeStep()
    {
        if (SelectedGraphic is null)
            return;
        _selectedGroup = SelectedGraphic.Require<Group>();
        _selectedGroup.Alpha = 0;
        SelectedGraphic.Active = true;
    }

    protected override void DestroyStep() => _currentTween?.Kill();
}

/// Buttons of which one stands for the present address.
public sealed class SimpleButtonGroup : BasicUIComponent
{
    public IReadOnlyList<NavBarItem> Buttons { get; init; } = [];

    /// One for each button.
    public IReadOnlyList<SceneEvent<int>> OnClickSection { get; init; } = [];

    public void OnRoute(string url) => SetButtonVisibility(url);

    public void SetButtonVisibility(string url)
    {
        foreach (var button in Buttons)
            button.SetHighlight(button.BaseRoute.Any(route => url.Contains(route, StringComparison.Ordinal)));
    }

    public void DisableAllButtons()
    {
        foreach (var button in Buttons)
            button.SetHighlight(false);
    }

    public void SelectButton(int index) => OnClickSection[index].Raise(index);

    public void SelectButtonInternal(int index)
    {
        if (index >= Buttons.Count)
            return;
        for (var i = 0; i < Buttons.Count; i++)
            Buttons[i].SetHighlight(i == index);
    }
}
