namespace Orvo.UI.Visual;

/// <summary>Raises events for swipes and taps at each edge of the screen, which the gesture area on the same object
/// detects.</summary>
public sealed class EdgeSwipeHandler : BasicUIComponent
{
    public SceneEvent<GestureParameters> OnLeftEdgeSwipe { get; init; } = new();

    public SceneEvent<GestureParameters> OnRightEdgeSwipe { get; init; } = new();

    public SceneEvent OnLeftEdgeTap { get; init; } = new();

    public SceneEvent OnRightEdgeTap { get; init; } = new();

    protected override void WakeStep()
    {
        base.WakeStep();
        if (Object.Get<GestureArea>() is not { } area)
            return;
        area.EdgeSwiped.AddListener(
            (edge, swipe) => (edge == Edge.Left ? OnLeftEdgeSwipe : OnRightEdgeSwipe).Raise(swipe));
        area.EdgeTapped.AddListener(edge => (edge == Edge.Left ? OnLeftEdgeTap : OnRightEdgeTap).Raise());
    }
}
