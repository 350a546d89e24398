namespace Engine;

/// <summary>Presses the button on its object when this key goes down, unless the focused control uses the key. If
/// several buttons have the same key, the first is pressed.</summary>
public sealed class Shortcut : Behaviour
{
    public Key Key { get; set; } = Key.Enter;

    /// <summary>The background below a button that can fade out. The key also works while only this background can be
    /// reached.</summary>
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
