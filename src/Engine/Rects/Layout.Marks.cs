namespace Engine;

/// <summary>Notes down what has to be arranged before the next picture.</summary>
public sealed partial class Layout
{
    /// <summary>What the object shows has another size now, so whatever arranges it has work.</summary>
    public void InvalidateSize(SceneObject? target)
    {
        if (target is not { ActiveInTree: true })
            return;
        MarkUp(target.Arranger is null ? target.Parent : target);
    }

    /// <summary>A rectangle was moved, or changed its shape.</summary>
    internal void Mark(RectNode rect, bool shape)
    {
        Stage.Running.Painter.Mark();
        if (shape && rect.Object.Parent != _arranging)
            MarkUp(rect.Object.Parent);
    }

    /// <summary>Objects came, went, or stand in another order.</summary>
    internal void MarkOrder(SceneObject target)
    {
        Stage.Running.Painter.MarkOrder(target);
        MarkUp(target.Parent);
        if (target.ActiveInTree)
            MarkBelow(target);
    }

    /// <summary>The object's size has to be worked out anew, and with it what depends on it.</summary>
    internal void SizeForgotten(SceneObject target)
    {
        if (!target.ActiveInTree)
            return;
        if (_arranging is null)
            MarkUp(target);
        else if (target.Arranger is not null && target != _arranging)
            _fitted.Add(target);
        if (target.HearsSize)
            _resized.Add(target);
    }

    /// <summary>What an object wishes for may change the wishes of all groups that it stands in.</summary>
    private void MarkUp(SceneObject? target)
    {
        for (var at = target; at is { Arranger: not null }; at = at.Parent)
            _marked.Add(at);
    }

    private void MarkBelow(SceneObject target)
    {
        if (target.Arranger is not null)
            _marked.Add(target);
        if (target.HearsSize)
            _resized.Add(target);
        foreach (var child in target.ChildList)
            if (child.ActiveInTree)
                MarkBelow(child);
    }
}
