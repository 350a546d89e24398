namespace Engine;

/// Places in the world: surface pixels, with the origin at the bottom left.
public sealed partial class RectNode
{
    // Kept until something changes here or above. While a rectangle's values are known, so are those of all above it.
    private Matrix3x2 _toWorld;
    private Vector2 _size;
    private bool _worldKnown;
    private bool _sizeKnown;

    /// What listeners for the size were told last.
    internal Vector2 LastHeardSize { get; set; } = new(-1);

    /// From local coordinates, whose origin is the pivot, to surface pixels.
    public Matrix3x2 ToWorld
    {
        get
        {
            if (!_worldKnown)
            {
                _toWorld = ToParent;
                if (ObjectOrNone?.Parent is { } parent)
                    _toWorld *= parent.Rect.ToWorld;
                _worldKnown = true;
            }

            return _toWorld;
        }
    }

    /// Where the pivot lies, in surface pixels.
    [Derived]
    public Vector2 WorldPosition
    {
        get => ToWorld.Translation;
        set => MoveTo(ToWorld with { Translation = value });
    }

    internal Matrix3x2 ToParent
    {
        get
        {
            var place = PivotInParent;
            if (_rotation == 0)
                return new(_scale.X, 0, 0, _scale.Y, place.X, place.Y);
            return Matrix3x2.CreateScale(_scale) * Matrix3x2.CreateRotation(_rotation * MathF.PI / 180) *
                Matrix3x2.CreateTranslation(place);
        }
    }

    private Vector2 ParentSize => ObjectOrNone?.Parent is { } parent
        ? parent.Rect.Size
        : Stage.Current?.Surface.Size ?? Vector2.Zero;

    /// Where the pivot lies in the parent's local coordinates.
    private Vector2 PivotInParent
    {
        get
        {
            var parent = ObjectOrNone?.Parent?.Rect;
            var anchor = ParentSize * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);
            return (parent?.Min ?? Vector2.Zero) + anchor + _position;
        }
    }

    /// Bottom left, top left, top right, bottom right, in surface pixels.
    public Vector2[] WorldCorners()
    {
        var (min, max, world) = (Min, Max, ToWorld);
        return
        [
            Vector2.Transform(min, world), Vector2.Transform(new(min.X, max.Y), world),
            Vector2.Transform(max, world), Vector2.Transform(new(max.X, min.Y), world),
        ];
    }

    /// A place on the surface in local coordinates; none where the rectangle has no extent.
    public Vector2? ToLocal(Vector2 world) =>
        Matrix3x2.Invert(ToWorld, out var toLocal) ? Vector2.Transform(world, toLocal) : null;

    public bool Contains(Vector2 world) =>
        ToLocal(world) is { } local && local.X >= Min.X && local.Y >= Min.Y && local.X < Max.X && local.Y < Max.Y;

    /// Puts the rectangle where this matrix says, in surface pixels.
    public void MoveTo(Matrix3x2 world)
    {
        if (!Matrix3x2.Invert(ObjectOrNone?.Parent?.Rect.ToWorld ?? Matrix3x2.Identity, out var toParent))
            return;
        var local = world * toParent;
        Position += local.Translation - PivotInParent;
        var across = new Vector2(local.M11, local.M12).Length();
        if (across == 0)
        {
            Scale = Vector2.Zero;
            return;
        }

        Rotation = MathF.Atan2(local.M12, local.M11) * 180 / MathF.PI;
        Scale = new(across, local.GetDeterminant() / across);
    }

    /// The tree stands below another parent now, or the surface has another size.
    internal static void Forget(SceneObject target) => ForgetBelow(target, sizeToo: true);

    protected internal override void AttachedStep() => ForgetBelow(Object, sizeToo: true);

    private void SetPlace<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        Changed(sizeToo: false);
    }

    private void SetShape<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        Changed(sizeToo: true);
    }

    private void Changed(bool sizeToo)
    {
        if (_worldKnown || sizeToo && _sizeKnown)
            ForgetBelow(ObjectOrNone, sizeToo);
        if (ObjectOrNone is not { ActiveInTree: true } target)
            return;
        (sizeToo ? target : target.Parent)?.ForgetPictureBounds();
        Stage.Current?.Layout.Mark(this, sizeToo);
    }

    private static void ForgetBelow(SceneObject? target, bool sizeToo)
    {
        if (target?.RectOrNone is { } rect)
        {
            if (!rect._worldKnown && !(sizeToo && rect._sizeKnown))
                return;
            rect._worldKnown = false;
            if (sizeToo)
            {
                rect._sizeKnown = false;
                target.ForgetPictureBounds();
                Stage.Current?.Layout.SizeForgotten(target);
            }
        }

        if (target is not null)
            foreach (var child in target.ChildList)
                ForgetBelow(child, sizeToo);
    }
}
