namespace Tirro.Shell;

/// <summary>Keeps a menu beside what it belongs to, and on the screen.</summary>
public sealed class ContextMenuPositionSetter : BasicBehaviour
{
    private Vector2 _layoutPadding;

    public RectReference? Reference { get; init; }

    public Vector2 PortraitPadding { get; init; } = new(20);

    public void UpdatePosition()
    {
        if (Reference?.Rect.OrNone() is not { } anchor)
            return;
        Rect.WorldPosition = anchor.WorldPosition;
        Rect.Position -= _layoutPadding;
        var correction = Vector2.Zero;
        // Of a menu that is larger than the screen the right and the lower edge are seen: the last corner counts.
        foreach (var corner in Rect.WorldCorners())
            for (var axis = 0; axis < 2; axis++)
            {
                var end = Stage.Running.Surface.Size[axis];
                if (corner[axis] < 0)
                    correction[axis] = -corner[axis] + _layoutPadding[axis];
                else if (corner[axis] > end)
                    correction[axis] = end - corner[axis] - _layoutPadding[axis];
            }

        Rect.WorldPosition += correction;
    }

    protected override void EnableStep()
    {
        _layoutPadding = PortraitPadding;
        Reference?.OnValueChange += UpdatePosition;
        UpdatePosition();
    }

    protected override void DisableStep() => Reference?.OnValueChange -= UpdatePosition;
}
