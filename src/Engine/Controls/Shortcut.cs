namespace Engine;

/// <summary>Presses the button on its object when this key goes down, unless the control in focus has a use for it. Of
/// several buttons with one key the first is pressed.</summary>
public sealed class Shortcut : Behaviour
{
    public Key Key { get; set; } = Key.Enter;

    /// <summary>What a button stands on that fades away: as long as this can be reached, the key is heard.</summary>
    public Component? Background { get; set; }

    protected internal override void UpdateStep()
    {
        var stage = Stage.Running;
        if (!stage.Keys.IsPressed(Key) || Object.Get<Button>() is not { IsUsable: true } button
            || !FocusOrder.IsReachable(stage, this)
            && (Background is null || !FocusOrder.IsReachable(stage, Background)))
        {
            return;
        }

        stage.Keys.Consume(Key);
        button.PressByKey();
    }
}
