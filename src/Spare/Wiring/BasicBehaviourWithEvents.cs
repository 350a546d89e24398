namespace Orvo.Core;

/// <summary>Tells a scene when the application goes into the background and comes back.</summary>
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
