namespace Engine;

/// <summary>A rectangle below its parent's. Anchors are fractions of the parent, y grows upwards, and all members are
/// views of the same few numbers.</summary>
public sealed partial class RectNode : Component
{
    private Vector2 _anchorMin = new(0.5f);
    private Vector2 _anchorMax = new(0.5f);
    private Vector2 _pivot = new(0.5f);
    private Vector2 _position;
    private Vector2 _sizeDelta;
    private Vector2 _scale = Vector2.One;
    private float _rotation;

    /// <summary>Fills the parent, but for a margin.</summary>
    public static RectNode Fill(float margin = 0) =>
        new() { AnchorMin = Vector2.Zero, AnchorMax = Vector2.One, SizeDelta = new(-2 * margin) };

    public Vector2 AnchorMin { get => _anchorMin; set => SetLayout(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => SetLayout(ref _anchorMax, value); }

    /// <summary>Both anchors at one point of the parent.</summary>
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

    /// <summary>The point of the rectangle, as a fraction, that is placed, turned and scaled about.</summary>
    public Vector2 Pivot { get => _pivot; set => SetLayout(ref _pivot, value); }

    /// <summary>From the anchors to the pivot.</summary>
    public Vector2 Position { get => _position; set => SetTransform(ref _position, value); }

    /// <summary>How much larger the rectangle is than the part of the parent between the anchors.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => SetLayout(ref _sizeDelta, value); }

    public Vector2 Scale { get => _scale; set => SetTransform(ref _scale, value); }

    /// <summary>Wherever the pivot is, for what gives way under a finger.</summary>
    public bool ScalesAboutMiddle { get; set => SetTransform(ref field, value); }

    /// <summary>Wherever the pivot is, for what spins.</summary>
    public bool RotatesAboutMiddle { get; set => SetTransform(ref field, value); }

    /// <summary>Degrees, counter-clockwise.</summary>
    public float Rotation { get => _rotation; set => SetTransform(ref _rotation, value); }

    /// <summary>The lower left corner, from the lower left anchor.</summary>
    [Derived]
    public Vector2 OffsetMin
    {
        get => _position - _sizeDelta * _pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The upper right corner, from the upper right anchor.</summary>
    [Derived]
    public Vector2 OffsetMax
    {
        get => _position + _sizeDelta * (Vector2.One - _pivot);
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>The present size, in local units. Written, it keeps the anchors.</summary>
    [Derived]
    public Vector2 Size
    {
        get
        {
            if (!_sizeKnown)
            {
                _size = ParentSize * (_anchorMax - _anchorMin) + _sizeDelta;
                _sizeKnown = true;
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

    /// <summary>Sticks the rectangle to an edge of its parent, this far from it and this large across.</summary>
    public void SetInset(Edge edge, float inset, float size)
    {
        var axis = edge is Edge.Left or Edge.Right ? 0 : 1;
        var far = edge is Edge.Right or Edge.Top;
        var (min, max, delta, position) = (_anchorMin, _anchorMax, _sizeDelta, _position);
        min[axis] = max[axis] = far ? 1 : 0;
        delta[axis] = size;
        position[axis] = far ? -inset - size * (1 - _pivot[axis]) : inset + size * _pivot[axis];
        AnchorMin = min;
        AnchorMax = max;
        SizeDelta = delta;
        Position = position;
    }
}
