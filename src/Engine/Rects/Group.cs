namespace Engine;

/// <summary>Settings for everything on its object and below. Alphas multiply on the way down; a group that says no to
/// interaction or hits says it for all below it.</summary>
public sealed class Group : Component
{
    private float _alpha = 1;
    private bool _interactable = true;
    private bool _takesHits = true;

    /// <summary>From 0 to 1. An invisible group still takes hits unless it is told not to.</summary>
    public float Alpha
    {
        get => _alpha;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_alpha == value)
                return;
            _alpha = value;
            Stage.Current?.Renderer.Mark();
        }
    }

    /// <summary>Whether controls react.</summary>
    public bool Interactable
    {
        get => _interactable;
        set
        {
            if (_interactable == value)
                return;
            _interactable = value;
            RefreshControls();
        }
    }

    public bool IsHitTestVisible
    {
        get => _takesHits;
        set
        {
            if (_takesHits == value)
                return;
            _takesHits = value;
            Stage.Current?.Renderer.Mark();
        }
    }

    /// <summary>Whether controls on this object may react, by all groups above.</summary>
    public static bool AllowsInteraction(SceneObject target)
    {
        for (var at = target; at is not null; at = at.Parent)
        {
            if (at.Get<Group>() is { Enabled: true, Interactable: false })
                return false;
        }

        return true;
    }

    protected internal override void EnableStep() => Refresh();

    protected internal override void DisableStep() => Refresh();

    private void Refresh()
    {
        Stage.Running.Renderer.Mark();
        if (!_interactable)
            RefreshControls();
    }

    private void RefreshControls()
    {
        foreach (var control in ObjectOrNull?.GetAllBelow<Control>() ?? [])
            control.Refresh();
    }
}
