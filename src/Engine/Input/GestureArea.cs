namespace Engine;

/// <summary>Recognises pans, swipes and taps on its object and below it, unless a component there handles the pointer
/// itself.</summary>
public sealed class GestureArea : Behaviour, IDragBegin, IAxisDrag, IDragEnd, IPointerClick
{
    /// <summary>A pan that ends at this speed or faster is a swipe. In logical pixels per second.</summary>
    private const float MinSwipeSpeed = 400;

    /// <summary>The width of the areas at the left and right edges of the surface in which edge gestures begin, in
    /// logical pixels.</summary>
    private const float EdgeWidth = 24;

    /// <summary>The time over which the speed is measured. A finger that rests for longer has no speed.</summary>
    private const double VelocitySeconds = 0.08;

    private readonly Queue<(double Time, Vector2 Distance)> _recentMovements = new();
    private int? _pointer;
    private Vector2 _start;
    private Vector2 _distance;

    /// <summary>Whether the area handles horizontal drags. If not, they go to the objects above.</summary>
    public bool Horizontal { get; set; } = true;

    /// <summary>Whether the area handles vertical drags.</summary>
    public bool Vertical { get; set; } = true;

    /// <summary>Raised when a drag begins, moves and ends.</summary>
    public SceneEvent<GestureParameters> Panned { get; init; } = [];

    /// <summary>Raised when a pan ends fast, with the edge towards which it went.</summary>
    public SceneEvent<Edge, GestureParameters> Swiped { get; init; } = [];

    /// <summary>Raised when a pan ends in any other way.</summary>
    public SceneEvent<GestureParameters> SwipeFailed { get; init; } = [];

    /// <summary>Raised by a swipe that began at the left or right edge of the surface and went away from it.</summary>
    public SceneEvent<Edge, GestureParameters> EdgeSwiped { get; init; } = [];

    public SceneEvent Tapped { get; init; } = [];

    /// <summary>Raised by a tap at the left or right edge of the surface.</summary>
    public SceneEvent<Edge> EdgeTapped { get; init; } = [];

    public bool AcceptsDrag(int axis) => axis == 0 ? Horizontal : Vertical;

    public void DragBegin(PointerEvent pointer)
    {
        if (_pointer is not null || (pointer.DragAxis is { } axis && !AcceptsDrag(axis)))
            return;
        _pointer = pointer.Id;
        _start = pointer.Position;
        _distance = Vector2.Zero;
        _recentMovements.Clear();
        Panned.Raise(TrackMovement(GestureState.Begin, pointer));
    }

    public void Drag(PointerEvent pointer)
    {
        if (pointer.Id == _pointer)
            Panned.Raise(TrackMovement(GestureState.Update, pointer));
    }

    public void DragEnd(PointerEvent pointer)
    {
        if (pointer.Id != _pointer)
            return;
        _pointer = null;
        var last = TrackMovement(GestureState.End, pointer);
        Panned.Raise(last);
        var axis = MathF.Abs(last.Velocity.X) > MathF.Abs(last.Velocity.Y) ? 0 : 1;
        if (MathF.Abs(last.Velocity[axis]) < MinSwipeSpeed * Stage.Running.Surface.Density || !AcceptsDrag(axis))
        {
            SwipeFailed.Raise(last);
            return;
        }

        var towards = (axis, last.Velocity[axis] > 0) switch
        {
            (0, false) => Edge.Left,
            (0, true) => Edge.Right,
            (_, false) => Edge.Bottom,
            _ => Edge.Top,
        };
        Swiped.Raise(towards, last);
        if (last.From is { } edge && axis == 0 && towards != edge)
            EdgeSwiped.Raise(edge, last);
    }

    public void PointerClick(PointerEvent pointer)
    {
        if (pointer.Dragged is not null)
            return;
        Tapped.Raise();
        if (EdgeAt(pointer.Position) is { } edge)
            EdgeTapped.Raise(edge);
    }

    protected internal override void DisableStep()
    {
        if (_pointer is null)
            return;
        _pointer = null;
        Panned.Raise(new(GestureState.End) { Distance = _distance });
    }

    private GestureParameters TrackMovement(GestureState state, PointerEvent pointer)
    {
        var delta = pointer.Position - _start - _distance;
        _distance += delta;
        if (state != GestureState.End)
            _recentMovements.Enqueue((Stage.Running.Clock.UnscaledTime, _distance));
        return new(state)
        {
            From = EdgeAt(pointer.PressPosition), Delta = delta, Distance = _distance, Velocity = MeasureVelocity(),
        };
    }

    private Vector2 MeasureVelocity()
    {
        var now = Stage.Running.Clock.UnscaledTime;
        while (_recentMovements.TryPeek(out var old) && old.Time < now - VelocitySeconds)
            _recentMovements.Dequeue();
        return _recentMovements.TryPeek(out var first) && first.Time < now
            ? (_distance - first.Distance) / (float)(now - first.Time)
            : Vector2.Zero;
    }

    /// <summary>Returns the left or right edge of the surface if this position is near it, or null.</summary>
    public static Edge? EdgeAt(Vector2 point)
    {
        var surface = Stage.Running.Surface;
        var width = EdgeWidth * surface.Density;
        return point.X < width ? Edge.Left : point.X >= surface.Width - width ? Edge.Right : null;
    }
}
