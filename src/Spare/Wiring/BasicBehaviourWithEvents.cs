namespace Orvo.Core;

/// <summary>Raises events when the app enters the background and the foreground.</summary>
public class BasicBehaviourWithEvents : BasicBehaviour
{
    public SceneEvent EnteredForeground { get; init; } = [];

    public SceneEvent EnteredBackground { get; init; } = [];

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        EnteredForeground.Raise();
    }

    protected override void OnEnterBackground()
    {
        base.OnEnterBackground();
        EnteredBackground.Raise();
    }
}
