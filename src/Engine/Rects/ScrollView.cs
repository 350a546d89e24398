namespace Engine;

/// <summary>Scrolls its content by dragging, wheel and keys. After a drag the content coasts, and returns if it went
/// past an end. Its position is read from its edges, so other code can move or resize it at any time.</summary>
public partial class ScrollView : Behaviour, IPotentialDrag, IDragBegin, IAxisDrag, IDragEnd, IPointerWheel
{
    /// <summary>The maximum speed, in units per second, at which a press still counts for the control below it. Users
    /// can't aim at faster ones.</summary>
    private const float MaxPressSpeed = 50;

    private RectNode? _content;
    private int _pointer;
    private Vector2 _pointerStart;
    private Vector2 _contentStart;
    private Vector2 _draggedTo;
    private Vector2 _draggedSinceStep;

    /// <summary>The rectangle that is scrolled, a child of the viewport. If none was set, an empty one is
    /// made.</summary>
    public RectNode Content
    {
        get => _content ?? MakeContent();
        set
        {
            if (_content == value)
                return;
            CacheContent(false);
            _content = value;
            CacheContent(IsSwitchedOn);
        }
    }

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;
    public bool Inertia { get; set; } = true;

    /// <summary>Whether the content can be dragged past its ends, and then returns.</summary>
    public bool Elastic { get; set; } = true;

    /// <summary>The part of the speed that remains after a second of coasting.</summary>
    public float Deceleration { get; set; } = 0.135f;

    /// <summary>About how many seconds the content takes to return from past an end.</summary>
    public float ElasticTime { get; set; } = 0.1f;

    public bool IsDragging { get; private set; }

    /// <summary>Raised with the normalised position when the content or the view was moved or resized, also by
    /// code.</summary>
    public SceneEvent<Vector2> Moved { get; init; } = [];

    /// <summary>The rectangle through which the content is seen.</summary>
    public RectNode Viewport => Content.Object.Parent?.Rect ?? Rect;

    /// <summary>The scroll position, from 0 at the left and the bottom to 1 at the right and the top.</summary>
    [Derived]
    public Vector2 NormalisedPosition
    {
        get => new(Extent.NormalisedPosition(0), Extent.NormalisedPosition(1));
        set
        {
            TopInset = 0;
            for (var axis = 0; axis < 2; axis++)
            {
                Move(axis, Extent.Overhang(axis) is var overhang and > 0
                    ? Extent.EdgeGap(axis) - value[axis] * overhang
                    : Extent.DistanceToBounds(axis));
            }
        }
    }

    /// <summary>The space above the content until it is scrolled for the first time.</summary>
    public float TopInset { get; set; }

    private ScrollExtent Extent => new(Viewport, Content, TopInset);

    /// <summary>Stops a coasting list. The press then doesn't count for the control that happened to be below
    /// it.</summary>
    public void PotentialDrag(PointerEvent pointer)
    {
        pointer.Handled |= Velocity.Length() > MaxPressSpeed;
        StopMoving();
    }

    public bool AcceptsDrag(int axis) => axis == 0 ? Horizontal : Vertical;

    /// <summary>Begins a drag. Can be called again with the same event, after which the content follows from its
    /// current position.</summary>
    public virtual void DragBegin(PointerEvent pointer)
    {
        if ((IsDragging && pointer.Id != _pointer) || (pointer.DragAxis is { } axis && !AcceptsDrag(axis)) ||
            Viewport.ToLocal(pointer.Position) is not { } local)
        {
            return;
        }

        IsDragging = true;
        _pointer = pointer.Id;
        _pointerStart = local;
        _contentStart = _draggedTo = Content.Position;
        _draggedSinceStep = Vector2.Zero;
    }

    public virtual void Drag(PointerEvent pointer)
    {
        if (!IsDragging || pointer.Id != _pointer || Viewport.ToLocal(pointer.Position) is not { } local)
            return;
        // Other code may have moved the content since the last drag event.
        _contentStart += Content.Position - _draggedTo;
        var before = Content.Position;
        var target = _contentStart + local - _pointerStart;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!AcceptsDrag(axis))
                continue;
            Move(axis, target[axis] - Content.Position[axis]);
            var toBounds = Extent.DistanceToBounds(axis);
            if (toBounds != 0)
                Move(axis, Elastic ? toBounds - Stretch(toBounds, Viewport.Size[axis]) : toBounds);
        }

        _draggedTo = Content.Position;
        _draggedSinceStep += _draggedTo - before;
    }

    public virtual void DragEnd(PointerEvent pointer)
    {
        if (pointer.Id != _pointer)
            return;
        IsDragging = false;
        TopInset = 0;
    }

    /// <summary>Makes the view hittable, so that it can also be dragged between its controls.</summary>
    protected internal override void WakeStep()
    {
        if (Object.Get<Graphic>() is null)
            Object.Add(new Touchable());
    }

    protected internal override void EnableStep() => CacheContent(true);

    protected internal override void DisableStep()
    {
        CacheContent(false);
        IsDragging = false;
        StopMoving();
    }

    /// <summary>Returns how far the content moves past its end if the finger has moved this far.</summary>
    private static float Stretch(float distance, float viewSize) =>
        // Begins at about half the finger's speed, and never gets further than the view's size.
        (1 - 1 / (MathF.Abs(distance) * 0.55f / Math.Max(1, viewSize) + 1)) * viewSize * MathF.Sign(distance);

    private void Move(int axis, float distance)
    {
        if (distance == 0)
            return;
        var position = Content.Position;
        position[axis] += distance;
        Content.Position = position;
    }

    private RectNode MakeContent()
    {
        var content = RectNode.Fill();
        Object.Add(new SceneObject("Content") { content });
        Content = content;
        return content;
    }

    private void CacheContent(bool isCached)
    {
        if (_content?.ObjectOrNull is { } contentObject)
            contentObject.IsCachedLayer = isCached;
    }
}
