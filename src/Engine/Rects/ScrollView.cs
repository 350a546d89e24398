namespace Engine;

/// <summary>Moves its content under the pointer, lets it coast, and brings it back when it went past an end. Where the
/// content is follows from its edges, whatever it is anchored to, and code may move or resize it at any time.</summary>
public partial class ScrollView : Behaviour, IPotentialDrag, IDragBegin, IAxisDrag, IDragEnd, IWheel
{
    /// <summary>Units a second up to which somebody can aim at what moves.</summary>
    private const float MaxPressSpeed = 50;

    private RectNode? _content;
    private int _pointer;
    private Vector2 _pointerStart;
    private Vector2 _contentStart;
    private Vector2 _draggedTo;
    private Vector2 _draggedSinceStep;

    /// <summary>The rectangle that moves. It stands directly below the viewport; without one an empty one is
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

    /// <summary>Whether the content may be drawn past its ends, to come back by itself.</summary>
    public bool Elastic { get; set; } = true;

    /// <summary>The part of the speed that is left after a second of coasting.</summary>
    public float Deceleration { get; set; } = 0.135f;

    /// <summary>Roughly the seconds that coming back takes.</summary>
    public float ElasticTime { get; set; } = 0.1f;

    public bool IsDragging { get; private set; }

    /// <summary>Hears the normalised position whenever the content or the view has moved or got another size, also by
    /// code.</summary>
    public SceneEvent<Vector2> Moved { get; init; } = [];

    /// <summary>The rectangle that the content is seen through.</summary>
    public RectNode Viewport => Content.Object.Parent?.Rect ?? Rect;

    /// <summary>From 0 at the left and the bottom to 1 at the right and the top.</summary>
    [Derived]
    public Vector2 NormalisedPosition
    {
        get => new(Extent.Normalised(0), Extent.Normalised(1));
        set
        {
            TopInset = 0;
            for (var axis = 0; axis < 2; axis++)
            {
                Move(axis, Extent.Overhang(axis) is var over and > 0
                    ? Extent.EdgeGap(axis) - value[axis] * over
                    : Extent.DistanceToBounds(axis));
            }
        }
    }

    /// <summary>So far below the view's upper edge the content may rest, until somebody has moved it.</summary>
    public float TopInset { get; set; }

    private ScrollExtent Extent => new(Viewport, Content, TopInset);

    /// <summary>Whoever stops a list that still runs has not chosen what came along below the finger.</summary>
    public void PotentialDrag(PointerEvent pointer)
    {
        pointer.Handled |= Velocity.Length() > MaxPressSpeed;
        StopMoving();
    }

    public bool AcceptsDrag(int axis) => axis == 0 ? Horizontal : Vertical;

    /// <summary>May be called again with the event of a drag that is going on: the content then follows from where it
    /// is.</summary>
    public virtual void DragBegin(PointerEvent pointer)
    {
        if (IsDragging && pointer.Id != _pointer || pointer.DragAxis is { } axis && !AcceptsDrag(axis) ||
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
        // What code has moved it by meanwhile is no way that the finger went.
        _contentStart += Content.Position - _draggedTo;
        var before = Content.Position;
        var target = _contentStart + local - _pointerStart;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!AcceptsDrag(axis))
                continue;
            Move(axis, target[axis] - Content.Position[axis]);
            var back = Extent.DistanceToBounds(axis);
            if (back != 0)
                Move(axis, Elastic ? back - Stretch(back, Viewport.Size[axis]) : back);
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

    /// <summary>The pointer reaches the view between the things that it shows, too.</summary>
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

    /// <summary>How far the content is drawn out when the finger went this much too far.</summary>
    private static float Stretch(float back, float view) =>
        (1 - 1 / (MathF.Abs(back) * 0.55f / Math.Max(1, view) + 1)) * view * MathF.Sign(back);

    private void Move(int axis, float way)
    {
        if (way == 0)
            return;
        var position = Content.Position;
        position[axis] += way;
        Content.Position = position;
    }

    private RectNode MakeContent()
    {
        var made = RectNode.Fill();
        Object.Add(new SceneObject("Content") { made });
        return Content = made;
    }

    private void CacheContent(bool keep)
    {
        if (_content?.ObjectOrNull is { } moved)
            moved.IsCachedLayer = keep;
    }
}
