namespace Spare;

/// <summary>Keeps a menu next to the object for which it was opened, and on the screen.</summary>
public sealed class ContextMenuPositionSetter : BasicBehaviour
{
    private Vector2 _layoutPadding;
    private (Vector2 Screen, Vector2 Menu, Vector2? Anchor) _lastLayout;

    /// <summary>The object for which the menu was opened.</summary>
    public RectReference? Reference { get; init; }

    /// <summary>The distance from the object and from the edges of the screen, also in landscape.</summary>
    public Vector2 PortraitPadding { get; init; } = new(20);

    public void UpdatePosition()
    {
        if (Reference?.Rect.OrNull() is not { } anchor)
            return;
        Rect.WorldPosition = anchor.WorldPosition;
        Rect.Position -= _layoutPadding;
        var correction = Vector2.Zero;
        // If the menu is larger than the screen, the last corner decides, so its right and lower edges are visible.
        foreach (var corner in Rect.WorldCorners())
        {
            for (var axis = 0; axis < 2; axis++)
            {
                var end = Stage.Running.Surface.Size[axis];
                if (corner[axis] < 0)
                    correction[axis] = -corner[axis] + _layoutPadding[axis];
                else if (corner[axis] > end)
                    correction[axis] = end - corner[axis] - _layoutPadding[axis];
            }
        }

        Rect.WorldPosition += correction;
    }

    protected override void EnableStep()
    {
        _layoutPadding = PortraitPadding;
        Reference?.OnValueChange += UpdatePosition;
        UpdatePosition();
    }

    /// <summary>Updates the position, since the window may be resized, the menu laid out, or the page
    /// scrolled.</summary>
    protected override void UpdateStep()
    {
        var layout = (Stage.Running.Surface.Size, Rect.Size, Reference?.Rect.OrNull()?.WorldPosition);
        if (layout == _lastLayout)
            return;
        _lastLayout = layout;
        UpdatePosition();
    }

    protected override void DisableStep() => Reference?.OnValueChange -= UpdatePosition;
}
