namespace Tirro.UI;

/// <summary>A layer on a control that is shown in one state, and created when it is first needed.</summary>
public abstract class ControlStateOverlay(ControlState visibleState) : Component
{
    private SceneObject? _overlay;

    /// <summary>The corners of the control.</summary>
    public CornerRadius Radius { get; init; } = CornerRadius.Capsule;

    /// <summary>Whether the layer lies below the other parts of the control.</summary>
    public bool IsBehind { get; init; }

    protected override void WakeStep() => Object.Get<Control>()?.StateChanged.AddListener(Show);

    protected abstract SceneObject BuildOverlay();

    private void Show(ControlState state)
    {
        if (state == visibleState && _overlay is null)
        {
            _overlay = BuildOverlay();
            Object.Add(_overlay);
            if (IsBehind)
                _overlay.Index = 0;
        }

        _overlay?.Active = state == visibleState;
    }
}
