namespace Engine;

/// Arranges whatever is marked, until nothing is marked.
public sealed class Layout
{
    private bool _marked;

    /// The rectangle has moved or changed its size.
    internal void Mark(RectNode rect) => _marked = true;

    /// Objects came, went, or stand in another order.
    internal void MarkOrder(SceneObject target) => _marked = true;

    internal void Run()
    {
        if (!_marked)
            return;
        _marked = false;
        Stage.Running.Painter.MarkAll();
    }
}
