namespace Engine;

/// Presses the button on its object when this key goes down, unless the control in focus has a use for it.
public sealed class Shortcut : Behaviour
{
    public Key Key { get; set; } = Key.Enter;

    protected internal override void UpdateStep()
    {
        if (Stage.Running.Keys.IsPressed(Key) && FocusOrder.IsReachable(Stage.Running, this))
            Object.Get<Button>()?.Press();
    }
}
