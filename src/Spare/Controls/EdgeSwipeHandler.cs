namespace Orvo.UI.Visual;

/// <summary>Tells apart at which edge of the screen the gesture area on the same object has seen a swipe or a
/// tap.</summary>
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
