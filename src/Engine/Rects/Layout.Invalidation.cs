namespace Engine;

// Collects the objects that have to be arranged again.
public sealed partial class Layout
{
    /// <summary>Call this when the content of an object has another size, so that its groups are arranged
    /// again.</summary>
    public void InvalidateSize(SceneObject? target)
    {
        if (target is not { ActiveInTree: true })
            return;
        InvalidateAncestors(target.Arranger is null ? target.Parent : target);
    }

    /// <summary>Called when a rectangle was moved or resized.</summary>
    internal void OnRectChanged(RectNode rect, bool isResized)
    {
        Stage.Running.Renderer.RequestRedraw();
        if (isResized && rect.Object.Parent != _arranging)
            InvalidateAncestors(rect.Object.Parent);
    }

    /// <summary>Called when objects were added, removed or sorted.</summary>
    internal void InvalidateOrder(SceneObject target)
    {
        Stage.Running.Renderer.InvalidateOrder(target);
        InvalidateAncestors(target.Parent);
        if (target.ActiveInTree)
            InvalidateDescendants(target);
    }

    /// <summary>Called when the size of an object has to be computed again.</summary>
    internal void OnSizeInvalidated(SceneObject target)
    {
        if (!target.ActiveInTree)
            return;
        if (_arranging is null)
            InvalidateAncestors(target);
        else if (target.Arranger is not null && target != _arranging)
            _fitted.Add(target);
        if (target.HasSizeListeners)
            _resized.Add(target);
    }

    /// <summary>Has this object and the groups above it arranged again, whose preferred sizes may depend on
    /// it.</summary>
    private void InvalidateAncestors(SceneObject? target)
    {
        for (var ancestor = target; ancestor is { Arranger: not null }; ancestor = ancestor.Parent)
            _dirty.Add(ancestor);
    }

    private void InvalidateDescendants(SceneObject target)
    {
        if (target.Arranger is not null)
            _dirty.Add(target);
        if (target.HasSizeListeners)
            _resized.Add(target);
        foreach (var child in target.ChildList)
        {
            if (child.ActiveInTree)
                InvalidateDescendants(child);
        }
    }
}
