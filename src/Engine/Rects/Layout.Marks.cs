namespace Engine;

/// <summary>Notes down what has to be arranged before the next picture.</summary>
public sealed partial class Layout
{
    /// <summary>What the object shows has another size now, so whatever arranges it has work.</summary>
    public void InvalidateSize(SceneObject? target)
    {
        if (target is not { ActiveInTree: true })
            return;
        InvalidateAncestors(target.Arranger is null ? target.Parent : target);
    }

    /// <summary>A rectangle was moved, or changed its shape.</summary>
    internal void Mark(RectNode rect, bool shape)
    {
        Stage.Running.Renderer.Mark();
        if (shape && rect.Object.Parent != _arranging)
            InvalidateAncestors(rect.Object.Parent);
    }

    /// <summary>Objects came, went, or stand in another order.</summary>
    internal void InvalidateOrder(SceneObject target)
    {
        Stage.Running.Renderer.InvalidateOrder(target);
        InvalidateAncestors(target.Parent);
        if (target.ActiveInTree)
            InvalidateDescendants(target);
    }

    /// <summary>The object's size has to be worked out anew, and with it what depends on it.</summary>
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

    /// <summary>What an object wishes for may change the wishes of all groups that it stands in.</summary>
    private void InvalidateAncestors(SceneObject? target)
    {
        for (var at = target; at is { Arranger: not null }; at = at.Parent)
            _dirty.Add(at);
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
