namespace Engine;

/// A rectangle below its parent's. Anchors are fractions of the parent, y grows upwards, and all members are views
/// of the same few numbers.
public sealed class RectNode : Component
{
    private Vector2 _anchorMin = new(0.5f);
    private Vector2 _anchorMax = new(0.5f);
    private Vector2 _pivot = new(0.5f);
    private Vector2 _position;
    private Vector2 _sizeDelta;
    private Vector2 _scale = Vector2.One;
    private float _rotation;

    /// Fills the parent, but for a margin.
    public static RectNode Fill(float margin = 0) =>
        new() { AnchorMin = Vector2.Zero, AnchorMax = Vector2.One, SizeDelta = new(-2 * margin) };

    public Vector2 AnchorMin { get => _anchorMin; set => Set(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => Set(ref _anchorMax, value); }

    /// The point of the rectangle, as a fraction, that is placed, turned and scaled about.
    public Vector2 Pivot { get => _pivot; set => Set(ref _pivot, value); }

    /// From the anchors to the pivot.
    public Vector2 Position { get => _position; set => Set(ref _position, value); }

    /// How much larger the rectangle is than the part of the parent between the anchors.
    public Vector2 SizeDelta { get => _sizeDelta; set => Set(ref _sizeDelta, value); }

    public Vector2 Scale { get => _scale; set => Set(ref _scale, value); }

    /// Degrees, counter-clockwise.
    public float Rotation { get => _rotation; set => Set(ref _rotation, value); }

    /// The lower left corner, from the lower left anchor.
    public Vector2 OffsetMin
    {
        get => _position - _sizeDelta * _pivot;
        set
        {
            var max = OffsetMax;
            SizeDelta = max - value;
            Position = value + _sizeDelta * _pivot;
        }
    }

    /// The upper right corner, from the upper right anchor.
    public Vector2 OffsetMax
    {
        get => _position + _sizeDelta * (Vector2.One - _pivot);
        set
        {
            var min = OffsetMin;
            SizeDelta = value - min;
            Position = min + _sizeDelta * _pivot;
        }
    }

    /// The present size, in local units. Written, it keeps the anchors.
    public Vector2 Size
    {
        get => ParentSize * (_anchorMax - _anchorMin) + _sizeDelta;
        set => SizeDelta = value - ParentSize * (_anchorMax - _anchorMin);
    }

    /// From local coordinates, whose origin is the pivot, to surface pixels with the origin at the bottom left.
    public Matrix3x2 ToWorld
    {
        get
        {
            var own = Matrix3x2.CreateScale(_scale) * Matrix3x2.CreateRotation(_rotation * MathF.PI / 180) *
                Matrix3x2.CreateTranslation(PivotInParent);
            return ObjectOrNone?.Parent?.Rect is { } parent ? own * parent.ToWorld : own;
        }
    }

    private Vector2 ParentSize =>
        ObjectOrNone?.Parent?.Rect.Size ?? Stage.Current?.Surface.Size ?? Vector2.Zero;

    /// Where the pivot lies in the parent's local coordinates.
    private Vector2 PivotInParent
    {
        get
        {
            var parent = ObjectOrNone?.Parent?.Rect;
            var corner = parent is null ? Vector2.Zero : -parent.Pivot * parent.Size;
            return corner + ParentSize * (_anchorMin + (_anchorMax - _anchorMin) * _pivot) + _position;
        }
    }

    /// Puts the rectangle where this matrix says, in surface pixels.
    public void MoveTo(Matrix3x2 world)
    {
        if (!Matrix3x2.Invert(Object.Parent?.Rect.ToWorld ?? Matrix3x2.Identity, out var toParent))
            return;
        var local = world * toParent;
        Position += local.Translation - PivotInParent;
        Rotation = MathF.Atan2(local.M12, local.M11) * 180 / MathF.PI;
        var across = new Vector2(local.M11, local.M12).Length();
        Scale = new(across, across == 0 ? 0 : local.GetDeterminant() / across);
    }

    private void Set<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        if (ObjectOrNone is { ActiveInTree: true })
            Stage.Current?.Layout.Mark(this);
    }
}
