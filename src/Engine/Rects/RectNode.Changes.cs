namespace Engine;

public sealed partial class RectNode
{
    /// <summary>Called when a tree got another parent, or the surface another size.</summary>
    internal static void Invalidate(SceneObject target) => InvalidateDescendants(target, sizeToo: true);

    protected internal override void AttachedStep() => InvalidateDescendants(Object, sizeToo: true);

    private void SetTransform<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        Changed(sizeToo: false);
    }

    private void SetLayout<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        Changed(sizeToo: true);
    }

    private void Changed(bool sizeToo)
    {
        _toParentKnown = false;
        if (_toWorldKnown || sizeToo && _sizeKnown)
            InvalidateDescendants(ObjectOrNull, sizeToo);
        if (ObjectOrNull is not { ActiveInTree: true } target)
            return;
        (sizeToo ? target : target.Parent)?.InvalidatePictureBounds();
        Stage.Current?.Layout.Mark(this, sizeToo);
    }

    private static void InvalidateDescendants(SceneObject? target, bool sizeToo)
    {
        if (target is null)
            return;
        if (target.RectOrNull is { } rect)
        {
            // The position in the parent depends on the parent's size, but not on its position.
            rect._toParentKnown &= !sizeToo;
            if (!rect._toWorldKnown && !(sizeToo && rect._sizeKnown))
                return;
            rect._toWorldKnown = false;
            if (sizeToo)
            {
                rect._sizeKnown = false;
                target.InvalidatePictureBounds();
                Stage.Current?.Layout.OnSizeInvalidated(target);
            }
        }

        foreach (var child in target.ChildList)
            InvalidateDescendants(child, sizeToo);
    }
}
