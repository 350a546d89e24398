namespace Tirro.UI;

/// <summary>A layer on a control that is shown in one state, and created when it is first needed.</summary>
public abstract class ControlStateOverlay(ControlState seenIn) : Component
{
    private SceneObject? _mark;

    /// <summary>The corners of the control.</summary>
    public CornerRadius Radius { get; init; } = CornerRadius.Capsule;

    protected override void WakeStep() => Object.Get<Control>()?.StateChanged.AddListener(Show);

    protected abstract SceneObject Make();

    private void Show(ControlState state)
    {
        if (state == seenIn && _mark is null)
        {
            _mark = Make();
            Object.Add(_mark);
        }

        _mark?.Active = state == seenIn;
    }
}
