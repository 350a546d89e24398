namespace Tirro.UI;

/// <summary>Something on a control that is seen in one of its states, and made when it first is.</summary>
public abstract class ControlStateOverlay(ControlState seenIn) : Component
{
    private SceneObject? _mark;

    /// <summary>Of the control's own corners.</summary>
    public CornerRadius Radius { get; init; } = CornerRadius.Capsule;

    protected override void WakeStep() => Object.Get<Control>()?.StateChanged.AddListener(Show);

    protected abstract SceneObject Make();

    private void Show(ControlState state)
    {
        if (state == seenIn && _mark is null)
            Object.Add(_mark = Make());
        _mark?.Active = state == seenIn;
    }
}
