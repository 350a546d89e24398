namespace Engine;

/// <summary>Presses the button on its object when this key goes down, unless the focused control uses the key. If
/// several buttons have the same key, the first is pressed.</summary>
public sealed class Shortcut : Behaviour
{
    public Key Key { get; set; } = Key.Enter;

    /// <summary>For a button that fades out: what lies behind it. While the button is hidden, the key works if a
    /// pointer can reach this component.</summary>
    public Component? Background { get; set; }

    protected internal override void UpdateStep()
    {
        var stage = Stage.Running;
        if (!stage.Keys.IsPressed(Key) || Object.Get<Button>() is not { IsUsable: true } button
            || (!FocusOrder.IsReachable(stage, this)
            && (Background is null || !FocusOrder.IsReachable(stage, Background))))
        {
            return;
        }

        stage.Keys.Consume(Key);
        button.PressByKey();
    }
}
