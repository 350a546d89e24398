namespace Engine;

/// <summary>Makes its object and everything below it transparent, not interactable or invisible to the pointer. Alphas
/// are multiplied on the way down, and what one group forbids, no group below it can allow.</summary>
public sealed class Group : Component
{
    private float _alpha = 1;
    private bool _isInteractable = true;
    private bool _isHitTestVisible = true;

    /// <summary>The opacity from 0 to 1. Objects with an alpha of 0 can still be hit.</summary>
    public float Alpha
    {
        get => _alpha;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_alpha == value)
                return;
            _alpha = value;
            Stage.Current?.Renderer.RequestRedraw();
        }
    }

    public bool Interactable
    {
        get => _isInteractable;
        set
        {
            if (_isInteractable == value)
                return;
            _isInteractable = value;
            RefreshControls();
        }
    }

    public bool IsHitTestVisible
    {
        get => _isHitTestVisible;
        set
        {
            if (_isHitTestVisible == value)
                return;
            _isHitTestVisible = value;
            Stage.Current?.Renderer.RequestRedraw();
        }
    }

    /// <summary>Whether no group on this object or above it disables its controls.</summary>
    public static bool AllowsInteraction(SceneObject target)
    {
        for (var ancestor = target; ancestor is not null; ancestor = ancestor.Parent)
        {
            if (ancestor.Get<Group>() is { Enabled: true, Interactable: false })
                return false;
        }

        return true;
    }

    protected internal override void EnableStep() => Refresh();

    protected internal override void DisableStep() => Refresh();

    private void Refresh()
    {
        Stage.Running.Renderer.RequestRedraw();
        if (!_isInteractable)
            RefreshControls();
    }

    private void RefreshControls()
    {
        foreach (var control in ObjectOrNull?.GetAllBelow<Control>() ?? [])
            control.RefreshState();
    }
}
