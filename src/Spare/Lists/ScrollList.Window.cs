namespace Orvo.UI.Visual;

// The part of the list that exists, and moves with the viewport.
public sealed partial class ScrollList
{
    private float? _renderFromPosition;
    private bool _needsRender;
    private Vector2 _renderedSize;

    /// <summary>The height of the existing part of the list, in viewport heights.</summary>
    public float ContainerHeightFactor { get; set => SetFactor(ref field, value); } = 8;

    /// <summary>The minimum distance between the viewport and the ends of the existing part, in viewport
    /// heights.</summary>
    public float PreloadFactor { get; set => SetFactor(ref field, value); } = 1;

    /// <summary>Shows the list from this position on, at the end of the frame.</summary>
    public void RenderListFromPosition(float position)
    {
        _renderFromPosition = position;
        _needsRender = true;
    }

    void ISizeListener.SizeChanged()
    {
        if (_collection is not null && Viewport.Size != _renderedSize)
            PerformRenderListFromPosition(_renderFromPosition ?? (_items.Count > 0 ? ScrollPosition : 0));
    }

    protected override void UpdateStep()
    {
        if (IsDragging || _needsRender || _collection is null || _items.Count == 0)
            return;
        var offset = Content.Position.Y;
        var viewHeight = Viewport.Height;
        if (offset > (ContainerHeightFactor - PreloadFactor - 1) * viewHeight)
            CompensateForItemsAbove(-_items.MoveFirstToEnd(_collection));
        else if (offset < PreloadFactor * viewHeight)
            CompensateForItemsAbove(_items.MoveLastToStart(_collection));
    }

    protected override void LateStep()
    {
        base.LateStep();
        if (!_needsRender)
            return;
        StopMoving();
        PerformRenderListFromPosition(_renderFromPosition ?? 0);
    }

    private void SetFactor(ref float field, float value)
    {
        if (field == value)
            return;
        field = value;
        _needsRender = true;
    }

    private void PerformRenderListFromPosition(float position)
    {
        _renderFromPosition = null;
        _needsRender = false;
        if (_collection is not { } collection)
            return;
        var viewSize = _renderedSize = Viewport.Size;
        var offset = _items.Fill(collection, position, viewSize.Y);
        FitContent();
        // Near the end of the list, the items from this position on don't fill the viewport.
        var scrollHeight = _items.Height - viewSize.Y;
        NormalisedPosition = new(0, scrollHeight > 0 ? Math.Max(0, 1 - offset / scrollHeight) : 1);
    }

    /// <summary>Moves the content without a visible change after an item was added or removed above.</summary>
    private void CompensateForItemsAbove(float? heightChange)
    {
        if (heightChange is not { } distance)
            return;
        FitContent();
        Content.Position += new Vector2(0, distance);
        Content.Object.ShiftCachedLayer(new(0, -distance));
    }

    private void FitContent() => Content.Size = new(Viewport.Width, _items.Height);
}
