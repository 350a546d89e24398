namespace Engine;

// Transforms between the rectangle, its parent and the surface.
public sealed partial class RectNode
{
    // Cached until this rectangle or one above it changes. If a rectangle's size or world position is cached, so are
    // those of all above it.
    private Matrix3x2 _toParent;
    private Matrix3x2 _toWorld;
    private Vector2 _size;
    private bool _isToParentKnown;
    private bool _isToWorldKnown;
    private bool _isSizeKnown;

    /// <summary>The size at which the listeners for it were last called, or (-1, -1).</summary>
    internal Vector2 LastNotifiedSize { get; set; } = new(-1);

    /// <summary>Called when a listener for the size is enabled. If the size has changed since listeners were called,
    /// the next layout calls them all, even if it then has the old value again.</summary>
    internal void OnSizeListenerEnabled()
    {
        if (LastNotifiedSize.X >= 0 && Size != LastNotifiedSize)
            LastNotifiedSize = new(-1);
    }

    /// <summary>Transforms local coordinates, whose origin is the pivot, to surface pixels.</summary>
    public Matrix3x2 ToWorld
    {
        get
        {
            if (!_isToWorldKnown)
            {
                _toWorld = ObjectOrNull?.Parent is { } parent ? ToParent * parent.Rect.ToWorld : ToParent;
                _isToWorldKnown = true;
            }

            return _toWorld;
        }
    }

    /// <summary>The position of the pivot in surface pixels, from the bottom left.</summary>
    [Derived]
    public Vector2 WorldPosition
    {
        get => ToWorld.Translation;
        set
        {
            if (FromWorldToParent is { } worldToParent)
                LocalPosition = Vector2.Transform(value, worldToParent);
        }
    }

    /// <summary>The position of the pivot, relative to the parent's pivot.</summary>
    [Derived]
    public Vector2 LocalPosition
    {
        get => PivotInParent;
        set => Position += value - PivotInParent;
    }

    /// <summary>The middle of the rectangle in surface pixels.</summary>
    public Vector2 WorldMiddle => Vector2.Transform((Min + Max) / 2, ToWorld);

    internal Matrix3x2 ToParent
    {
        get
        {
            if (!_isToParentKnown)
            {
                var pivot = PivotInParent;
                var shift = ScalesAboutMiddle ? (Vector2.One - _scale) * (Min + Max) / 2 : Vector2.Zero;
                _toParent = new(_scale.X, 0, 0, _scale.Y, pivot.X + shift.X, pivot.Y + shift.Y);
                if (_rotation != 0)
                {
                    var rotationMiddle = RotatesAboutMiddle ? (Min + Max) / 2 : Vector2.Zero;
                    _toParent = Matrix3x2.CreateScale(_scale) * Matrix3x2.CreateTranslation(shift)
                        * Matrix3x2.CreateRotation(_rotation * MathF.PI / 180, rotationMiddle)
                        * Matrix3x2.CreateTranslation(pivot);
                }

                _isToParentKnown = true;
            }

            return _toParent;
        }
    }

    private Vector2 ParentSize => ObjectOrNull?.Parent is { } parent
        ? parent.Rect.Size
        : Stage.Current?.Surface.Size ?? Vector2.Zero;

    /// <summary>Transforms surface pixels to the parent's coordinates. Null if the parent is scaled to nothing, which
    /// can't be reversed.</summary>
    private Matrix3x2? FromWorldToParent =>
        Matrix3x2.Invert(ObjectOrNull?.Parent?.Rect.ToWorld ?? Matrix3x2.Identity, out var inverse) ? inverse : null;

    private Vector2 PivotInParent
    {
        get
        {
            var anchor = ParentSize * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);
            return (ObjectOrNull?.Parent?.Rect.Min ?? Vector2.Zero) + anchor + _position;
        }
    }

    /// <summary>Returns the corners in surface pixels: bottom left, top left, top right, bottom right.</summary>
    public Vector2[] WorldCorners()
    {
        var min = Min;
        var max = Max;
        var world = ToWorld;
        return
        [
            Vector2.Transform(min, world), Vector2.Transform(new(min.X, max.Y), world),
            Vector2.Transform(max, world), Vector2.Transform(new(max.X, min.Y), world),
        ];
    }

    /// <summary>Transforms a point from surface pixels to local coordinates. Returns null if the rectangle has no
    /// extent.</summary>
    public Vector2? ToLocal(Vector2 world) =>
        Matrix3x2.Invert(ToWorld, out var toLocal) ? Vector2.Transform(world, toLocal) : null;

    public bool Contains(Vector2 world) =>
        ToLocal(world) is { } local && local.X >= Min.X && local.Y >= Min.Y && local.X < Max.X && local.Y < Max.Y;

    /// <summary>Moves, turns and scales the rectangle so that <see cref="ToWorld"/> is this matrix.</summary>
    public void SetWorldTransform(Matrix3x2 world)
    {
        if (FromWorldToParent is not { } worldToParent)
            return;
        var relativeTransform = world * worldToParent;
        LocalPosition = relativeTransform.Translation;
        var scaleX = new Vector2(relativeTransform.M11, relativeTransform.M12).Length();
        if (scaleX == 0)
        {
            Scale = Vector2.Zero;
            return;
        }

        Rotation = MathF.Atan2(relativeTransform.M12, relativeTransform.M11) * 180 / MathF.PI;
        Scale = new(scaleX, relativeTransform.GetDeterminant() / scaleX);
    }

    /// <summary>Returns where the rectangle begins and ends along an axis, in the coordinates to which the matrix
    /// transforms.</summary>
    internal (float Min, float Max) Extent(Matrix3x2 transform, int axis)
    {
        var start = Vector2.Transform(Min, transform)[axis];
        var end = Vector2.Transform(Max, transform)[axis];
        if (transform.M12 == 0 && transform.M21 == 0)
            return (Math.Min(start, end), Math.Max(start, end));
        // Along an axis, a turned rectangle extends as far as both of its sides together.
        var halfSize =
            Vector2.Abs(axis == 0 ? new(transform.M11, transform.M21) : new(transform.M12, transform.M22)) * Size / 2;
        return ((start + end) / 2 - halfSize.X - halfSize.Y, (start + end) / 2 + halfSize.X + halfSize.Y);
    }
}
