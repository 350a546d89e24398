namespace Engine;

// Handles changes, on which the positions and sizes of the objects below depend.
public sealed partial class RectNode
{
    /// <summary>Called when a tree got another parent, or the surface another size.</summary>
    internal static void Invalidate(SceneObject target) => InvalidateDescendants(target, isResized: true);

    protected internal override void AttachedStep() => InvalidateDescendants(Object, isResized: true);

    private void SetTransform<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        OnChanged(isResized: false);
    }

    private void SetLayout<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        OnChanged(isResized: true);
    }

    private void OnChanged(bool isResized)
    {
        _isToParentKnown = false;
        if (_isToWorldKnown || (isResized && _isSizeKnown))
            InvalidateDescendants(ObjectOrNull, isResized);
        if (ObjectOrNull is not { ActiveInTree: true } target)
            return;
        (isResized ? target : target.Parent)?.InvalidatePictureBounds();
        Stage.Current?.Layout.OnRectChanged(this, isResized);
    }

    private static void InvalidateDescendants(SceneObject? target, bool isResized)
    {
        if (target is null)
            return;
        if (target.RectOrNull is { } rect)
        {
            // The position in the parent depends on the parent's size, but not on its position.
            rect._isToParentKnown &= !isResized;
            if (!rect._isToWorldKnown && !(isResized && rect._isSizeKnown))
                return;
            rect._isToWorldKnown = false;
            if (isResized)
            {
                rect._isSizeKnown = false;
                target.InvalidatePictureBounds();
                Stage.Current?.Layout.OnSizeInvalidated(target);
            }
        }

        foreach (var child in target.ChildList)
            InvalidateDescendants(child, isResized);
    }
}
