namespace Engine;

// Moves the content without a drag: by wheel and keys, and when it coasts or returns from past an end.
public partial class ScrollView
{
    /// <summary>How far a notch of the wheel or an arrow key scrolls, in units.</summary>
    private const float UnitsPerNotch = 100;

    /// <summary>How far the Page keys scroll, as a part of the view. The rest stays visible, so that readers find their
    /// place again.</summary>
    private const float PageStep = 0.85f;
    /// <summary>The part of the distance that remains after a second of gliding.</summary>
    private const float GlideRemainder = 1e-7f;

    /// <summary>The distance that is still to be scrolled after a turn of the wheel, a key, or <see cref="Reveal"/>. A
    /// drag sets the velocity instead.</summary>
    private Vector2 _glide;

    private (Vector2 Content, Vector2 Size, Vector2 View) _lastNotified;

    /// <summary>The speed of the content in units per second.</summary>
    public Vector2 Velocity { get; set; }

    public void StopMoving() => Velocity = _glide = Vector2.Zero;

    public virtual void PointerWheel(PointerEvent pointer)
    {
        var delta = pointer.Wheel;
        var axis = MathF.Abs(delta.X) > MathF.Abs(delta.Y) ? 0 : 1;
        if (!CanScroll(axis))
        {
            if (ViewAbove(axis) is { } outer)
            {
                outer.PointerWheel(pointer);
                return;
            }

            // Most wheels have only one axis, which then also scrolls horizontal views.
            axis = 0;
            delta = new(-delta.Y, 0);
        }

        if (CanScroll(axis))
            Glide(axis, -delta[axis] * UnitsPerNotch);
    }

    /// <summary>Scrolls just far enough to show this rectangle, with a margin around it.</summary>
    public void Reveal(RectNode target, float margin = 0)
    {
        if (!Matrix3x2.Invert(Viewport.ToWorld, out var toView))
            return;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!AcceptsDrag(axis))
                continue;
            var (min, max) = target.Extent(target.ToWorld * toView, axis);
            var from = Viewport.Min[axis] + margin;
            var to = Viewport.Max[axis] - margin;
            if (axis == 1)
            {
                from = from + this.MeasureCovered(toView, atBottom: true);
                to = to - this.MeasureCovered(toView, atBottom: false);
            }
            _glide[axis] = 0;
            // A rectangle that doesn't fit is shown from its beginning.
            if (axis == 1 ? max > to || max - min > to - from : max > to && max - min <= to - from)
                Glide(axis, to - max);
            else if (min < from)
                Glide(axis, from - min);
        }
    }

    /// <summary>Scrolls by a key, as on web pages. Returns false for other keys.</summary>
    public virtual bool ScrollByKey(Key key)
    {
        var page = Viewport.Height * PageStep;
        var distance = key switch
        {
            Key.Up => -UnitsPerNotch,
            Key.Down => UnitsPerNotch,
            Key.PageUp => -page,
            Key.PageDown => page,
            Key.Home => -Content.Height,
            Key.End => Content.Height,
            _ => 0,
        };
        if (distance != 0)
            Glide(1, distance);
        return distance != 0;
    }

    protected internal override void LateStep()
    {
        var delta = Stage.Running.Clock.UnscaledDelta;
        if (IsDragging && delta > 0)
        {
            // The latest movements count most.
            if (Inertia)
                Velocity = Vector2.Lerp(Velocity, _draggedSinceStep / delta, Math.Min(1, delta * 10));
            _draggedSinceStep = Vector2.Zero;
        }
        else if (delta > 0)
        {
            for (var axis = 0; axis < 2; axis++)
            {
                if (AcceptsDrag(axis))
                    AdvanceMotion(axis, delta);
            }
        }

        var current = (Content.Position, Content.Size, Viewport.Size);
        if (current == _lastNotified)
            return;
        _lastNotified = current;
        Moved.Raise(NormalisedPosition);
    }

    private void AdvanceMotion(int axis, float delta)
    {
        var velocity = Velocity;
        if (Extent.DistanceToBounds(axis) is var toBounds and not 0)
        {
            _glide[axis] = 0;
            var step = Elastic ? Spring(toBounds, ref velocity, axis, delta) : toBounds;
            // Skips the last tenth of a unit, which would take as long as all the rest.
            if (MathF.Abs(toBounds - step) < 0.1f)
            {
                step = toBounds;
                velocity[axis] = 0;
            }
            Move(axis, step);
        }
        else if (_glide[axis] != 0)
        {
            var step = MathF.Abs(_glide[axis]) < 0.5f
                ? _glide[axis] : _glide[axis] * (1 - MathF.Pow(GlideRemainder, delta));
            _glide[axis] -= step;
            Move(axis, step);
        }
        else if (velocity[axis] != 0)
        {
            velocity[axis] = Inertia ? velocity[axis] * MathF.Pow(Deceleration, delta) : 0;
            if (MathF.Abs(velocity[axis]) < 1)
                velocity[axis] = 0;
            Move(axis, velocity[axis] * delta);
        }

        Velocity = velocity;
    }

    /// <summary>Moves towards the end like a critically damped spring, starting with the current velocity.</summary>
    private float Spring(float distance, ref Vector2 velocity, int axis, float delta)
    {
        var omega = 2 / ElasticTime;
        var decay = MathF.Exp(-omega * delta);
        var pull = (velocity[axis] - omega * distance) * delta;
        velocity[axis] = (velocity[axis] - omega * pull) * decay;
        return distance - (distance - pull) * decay;
    }

    /// <summary>Scrolls smoothly by this distance and what is left of the last one, but not past an end.</summary>
    private void Glide(int axis, float distance)
    {
        Velocity = Vector2.Zero;
        TopInset = 0;
        var (toMin, toMax) = Extent.MovementRange(axis);
        _glide[axis] = Math.Clamp(_glide[axis] + distance, toMin, toMax);
    }

    private bool CanScroll(int axis) => AcceptsDrag(axis) && Extent.Overhang(axis) > 0;

    private ScrollView? ViewAbove(int axis)
    {
        for (var ancestor = Object.Parent; ancestor is not null; ancestor = ancestor.Parent)
        {
            if (ancestor.Get<ScrollView>() is { ActiveAndEnabled: true } outer && outer.CanScroll(axis))
                return outer;
        }

        return null;
    }
}
