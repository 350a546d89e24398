namespace Engine;

/// Moves its content under the pointer, lets it coast, and brings it back when it went past an end. The position is
/// computed from where the content's edges are, whatever it is anchored to.
public class ScrollView : Behaviour, IPointerDown, IDragBegin, IDrag, IDragEnd, IWheel
{
    /// How fast one notch of the wheel sets the content going, in units a second.
    private const float WheelSpeed = 330;

    private Vector2 _contentStart;
    private Vector2 _pointerStart;
    private Vector2 _draggedSinceStep;
    private Vector2 _lastHeard = new(float.NaN);

    /// The rectangle that moves. It stands directly below the viewport.
    public required RectNode Content { get; set; }

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;
    public bool Inertia { get; set; } = true;

    /// Whether the content may be drawn past its ends, to come back by itself.
    public bool Elastic { get; set; } = true;

    /// The part of the speed that is left after a second of coasting.
    public float Deceleration { get; set; } = 0.135f;

    /// Roughly the seconds that coming back takes.
    public float ElasticTime { get; set; } = 0.1f;

    /// Units a second.
    public Vector2 Velocity { get; set; }

    public bool IsDragging { get; private set; }

    /// Hears the normalised position whenever the content has moved, also when code has moved it.
    public SceneEvent<Vector2> Moved { get; init; } = [];

    /// The rectangle that the content is seen through.
    public RectNode Viewport => Content.Object.Parent?.Rect ?? Rect;

    /// From 0 at the left and the bottom to 1 at the right and the top.
    [Derived]
    public Vector2 NormalisedPosition
    {
        get => new(Normalised(0), Normalised(1));
        set
        {
            for (var axis = 0; axis < 2; axis++)
                Move(axis, Overhang(axis) is var over and > 0 ? EdgeGap(axis) - value[axis] * over : WayBack(axis));
        }
    }

    public void StopMoving() => Velocity = Vector2.Zero;

    public void PointerDown(PointerEvent pointer) => StopMoving();

    public virtual void DragBegin(PointerEvent pointer)
    {
        var way = Vector2.Abs(pointer.Position - pointer.PressPosition);
        if ((way.X > way.Y ? !Horizontal : !Vertical) && Above(way.X > way.Y) is { } outer)
        {
            Stage.Running.Pointers.TakeDrag(pointer, outer.Object);
            return;
        }

        if (Viewport.ToLocal(pointer.Position) is not { } local)
            return;
        IsDragging = true;
        _pointerStart = local;
        _contentStart = Content.Position;
        _draggedSinceStep = Vector2.Zero;
    }

    public virtual void Drag(PointerEvent pointer)
    {
        if (!IsDragging || Viewport.ToLocal(pointer.Position) is not { } local)
            return;
        var before = Content.Position;
        var target = _contentStart + local - _pointerStart;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis))
                continue;
            Move(axis, target[axis] - Content.Position[axis]);
            var back = WayBack(axis);
            if (back != 0)
                Move(axis, Elastic ? back - Stretch(back, Viewport.Size[axis]) : back);
        }

        _draggedSinceStep += Content.Position - before;
    }

    public virtual void DragEnd(PointerEvent pointer) => IsDragging = false;

    public void Wheel(PointerEvent pointer)
    {
        // A wheel that turns only one way moves a view that scrolls only the other way too.
        var turn = Vertical ? new Vector2(pointer.Wheel.X, -pointer.Wheel.Y) : new(pointer.Wheel.X - pointer.Wheel.Y, 0);
        Velocity += turn * WheelSpeed * new Vector2(Horizontal ? 1 : 0, Vertical ? 1 : 0);
    }

    protected internal override void EnableStep() => Content.Object.KeepsPicture = true;

    protected internal override void DisableStep()
    {
        Content.Object.KeepsPicture = false;
        IsDragging = false;
        StopMoving();
    }

    protected internal override void LateStep()
    {
        var delta = Stage.Running.Clock.UnscaledDelta;
        if (delta <= 0)
            return;
        if (IsDragging)
        {
            // What the finger does last counts most.
            if (Inertia)
                Velocity = Vector2.Lerp(Velocity, _draggedSinceStep / delta, Math.Min(1, delta * 10));
            _draggedSinceStep = Vector2.Zero;
        }
        else
        {
            Coast(delta);
        }

        var position = NormalisedPosition;
        if (position == _lastHeard)
            return;
        _lastHeard = position;
        Moved.Raise(position);
    }

    private void Coast(float delta)
    {
        var velocity = Velocity;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis))
                continue;
            var back = WayBack(axis);
            if (back != 0)
            {
                var step = Elastic ? Spring(back, ref velocity, axis, delta) : back;
                // The last tenth of a unit would take as long as all the rest.
                if (MathF.Abs(back - step) < 0.1f)
                    (step, velocity[axis]) = (back, 0);
                Move(axis, step);
            }
            else if (velocity[axis] != 0)
            {
                velocity[axis] = Inertia ? velocity[axis] * MathF.Pow(Deceleration, delta) : 0;
                if (MathF.Abs(velocity[axis]) < 5)
                    velocity[axis] = 0;
                Move(axis, velocity[axis] * delta);
            }
        }

        Velocity = velocity;
    }

    /// A critically damped spring towards the end, which takes over the speed that the content has.
    private float Spring(float way, ref Vector2 velocity, int axis, float delta)
    {
        var omega = 2 / ElasticTime;
        var decay = MathF.Exp(-omega * delta);
        var pull = (velocity[axis] - omega * way) * delta;
        velocity[axis] = (velocity[axis] - omega * pull) * decay;
        return way - (way - pull) * decay;
    }

    /// How far the content is drawn out when the finger went this much too far.
    private static float Stretch(float back, float view) =>
        (1 - 1 / (MathF.Abs(back) * 0.55f / Math.Max(1, view) + 1)) * view * MathF.Sign(back);

    private ScrollView? Above(bool horizontally)
    {
        for (var at = Object.Parent; at is not null; at = at.Parent)
            if (at.Get<ScrollView>() is { ActiveAndEnabled: true } outer && (horizontally ? outer.Horizontal : outer.Vertical))
                return outer;
        return null;
    }

    private bool Scrolls(int axis) => axis == 0 ? Horizontal : Vertical;

    private void Move(int axis, float way)
    {
        if (way == 0)
            return;
        var position = Content.Position;
        position[axis] += way;
        Content.Position = position;
    }

    /// The content's edges in the viewport's coordinates.
    private (float Min, float Max) Extent(int axis)
    {
        var place = Content.ToParent;
        var (a, b) = (Vector2.Transform(Content.Min, place)[axis], Vector2.Transform(Content.Max, place)[axis]);
        return (Math.Min(a, b), Math.Max(a, b));
    }

    /// How much of the content does not fit.
    private float Overhang(int axis)
    {
        var (min, max) = Extent(axis);
        return max - min - Viewport.Size[axis];
    }

    /// How far the content's lower or left edge is from the viewport's.
    private float EdgeGap(int axis) => Viewport.Min[axis] - Extent(axis).Min;

    private float Normalised(int axis)
    {
        var over = Overhang(axis);
        return over > 0 ? EdgeGap(axis) / over : axis == 1 ? 1 : 0;
    }

    /// From where the content is to where it may be. What fits stands at the top and at the left.
    private float WayBack(int axis)
    {
        var (min, max) = Extent(axis);
        var (from, to) = (Viewport.Min[axis], Viewport.Max[axis]);
        if (max - min <= to - from)
            return axis == 1 ? to - max : from - min;
        return min > from ? from - min : max < to ? to - max : 0;
    }
}
