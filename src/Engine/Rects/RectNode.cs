namespace Engine;

/// <summary>The position and size of an object, relative to its parent's rectangle. Anchors are fractions of the
/// parent, and y points up.</summary>
public sealed partial class RectNode : Component
{
    private Vector2 _anchorMin = new(0.5f);
    private Vector2 _anchorMax = new(0.5f);
    private Vector2 _pivot = new(0.5f);
    private Vector2 _position;
    private Vector2 _sizeDelta;
    private Vector2 _scale = Vector2.One;
    private float _rotation;

    /// <summary>Creates a rectangle that fills its parent, except for this margin.</summary>
    public static RectNode Fill(float margin = 0) =>
        new() { AnchorMin = Vector2.Zero, AnchorMax = Vector2.One, SizeDelta = new(-2 * margin) };

    public Vector2 AnchorMin { get => _anchorMin; set => SetLayout(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => SetLayout(ref _anchorMax, value); }

    /// <summary>The point of the parent to which the rectangle is attached. Setting it sets both anchors.</summary>
    [Derived]
    public Vector2 Anchor
    {
        get => _anchorMin;
        set
        {
            AnchorMin = value;
            AnchorMax = value;
        }
    }

    /// <summary>The point about which the rectangle is placed, turned and scaled, as a fraction of its size.</summary>
    public Vector2 Pivot { get => _pivot; set => SetLayout(ref _pivot, value); }

    /// <summary>The position of the pivot, relative to the anchors.</summary>
    public Vector2 Position { get => _position; set => SetTransform(ref _position, value); }

    /// <summary>The rectangle's size, minus that of the area between the anchors.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => SetLayout(ref _sizeDelta, value); }

    public Vector2 Scale { get => _scale; set => SetTransform(ref _scale, value); }

    /// <summary>Whether the rectangle is scaled about its middle instead of its pivot, as for buttons that shrink while
    /// they are pressed.</summary>
    public bool ScalesAboutMiddle { get; set => SetTransform(ref field, value); }

    /// <summary>Whether the rectangle turns about its middle instead of its pivot.</summary>
    public bool RotatesAboutMiddle { get; set => SetTransform(ref field, value); }

    /// <summary>Degrees, counter-clockwise.</summary>
    public float Rotation { get => _rotation; set => SetTransform(ref _rotation, value); }

    /// <summary>The lower left corner, relative to the lower left anchor.</summary>
    [Derived]
    public Vector2 OffsetMin
    {
        get => _position - _sizeDelta * _pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The upper right corner, relative to the upper right anchor.</summary>
    [Derived]
    public Vector2 OffsetMax
    {
        get => _position + _sizeDelta * (Vector2.One - _pivot);
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>The size in local units. Setting it keeps the anchors.</summary>
    [Derived]
    public Vector2 Size
    {
        get
        {
            if (!_isSizeKnown)
            {
                _size = ParentSize * (_anchorMax - _anchorMin) + _sizeDelta;
                _isSizeKnown = true;
            }

            return _size;
        }
        set => SizeDelta = value - ParentSize * (_anchorMax - _anchorMin);
    }

    [Derived]
    public float Width { get => Size.X; set => Size = new(value, Size.Y); }

    [Derived]
    public float Height { get => Size.Y; set => Size = new(Size.X, value); }

    /// <summary>The lower left corner in local coordinates, whose origin is the pivot.</summary>
    public Vector2 Min => -_pivot * Size;

    /// <summary>The upper right corner in local coordinates.</summary>
    public Vector2 Max => (Vector2.One - _pivot) * Size;

    public void SetOffsets(Vector2 min, Vector2 max)
    {
        SizeDelta = max - min;
        Position = min + _sizeDelta * _pivot;
    }

    /// <summary>Attaches the rectangle to an edge of its parent, at this distance and with this size.</summary>
    public void SetInset(Edge edge, float inset, float size)
    {
        var axis = edge is Edge.Left or Edge.Right ? 0 : 1;
        var isFarEdge = edge is Edge.Right or Edge.Top;
        var min = _anchorMin;
        var max = _anchorMax;
        var delta = _sizeDelta;
        var position = _position;
        min[axis] = max[axis] = isFarEdge ? 1 : 0;
        delta[axis] = size;
        position[axis] = isFarEdge ? -inset - size * (1 - _pivot[axis]) : inset + size * _pivot[axis];
        AnchorMin = min;
        AnchorMax = max;
        SizeDelta = delta;
        Position = position;
    }
}
