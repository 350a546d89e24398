namespace Tirro.Shell;

/// <summary>A button of the navigation bar. Its selected look fades in over the other.</summary>
public sealed class NavBarItem : Behaviour
{
    private Group? _selectedGroup;
    private Tween? _currentTween;
    private bool _isSelected;

    /// <summary>Parts of URLs. The button is selected on pages whose URL contains one.</summary>
    public IReadOnlyList<string> BaseRoute { get; init; } = [];

    public SceneObject? SelectedGraphic { get; init; }

    public float AnimationDuration { get; init; } = 0.4f;

    public void SetHighlight(bool selected)
    {
        if (_selectedGroup is not { } group || selected == _isSelected)
            return;
        _currentTween?.Kill();
        _isSelected = selected;
        _currentTween =
            group.TweenAlpha(selected ? 1 : 0, AnimationDuration)
            .Ease(Ease.OutCubic).Unscaled();
    }

    protected override void WakeStep()
    {
        if (SelectedGraphic is null)
            return;
        _selectedGroup = SelectedGraphic.GetOrAdd<Group>();
        _selectedGroup.Alpha = 0;
        SelectedGraphic.Active = true;
    }

    protected override void DestroyStep() => _currentTween?.Kill();
}
