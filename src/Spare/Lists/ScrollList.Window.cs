namespace Orvo.UI.Visual;

/// <summary>Which items exist.</summary>
public sealed partial class ScrollList
{
    private float? _renderFromPosition;
    private bool _needsRender;
    private Vector2 _renderedSize;

    /// <summary>How many times as high as the viewport the existing part of the list is.</summary>
    public float ContainerHeightFactor { get; set => SetFactor(ref field, value); } = 8;

    /// <summary>How many viewports' height stays between the viewport and either end of that part.</summary>
    public float PreloadFactor { get; set => SetFactor(ref field, value); } = 1;

    /// <summary>Shows the list from here at the end of this frame.</summary>
    public void RenderListFromPosition(float position)
    {
        _renderFromPosition = position;
        _needsRender = true;
    }

    void ISizeChanged.SizeChanged()
    {
        if (_collection is not null && Viewport.Size != _renderedSize)
            PerformRenderListFromPosition(_renderFromPosition ?? (_items.Count > 0 ? ScrollPosition : 0));
    }

    protected override void UpdateStep()
    {
        if (IsDragging || _needsRender || _collection is null || _items.Count == 0)
            return;
        var (offset, view) = (Content.Position.Y, Viewport.Height);
        if (offset > (ContainerHeightFactor - PreloadFactor - 1) * view)
            MoveUnseen(-_items.ScrollDown(_collection));
        else if (offset < PreloadFactor * view)
            MoveUnseen(_items.ScrollUp(_collection));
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
        var view = _renderedSize = Viewport.Size;
        var offset = _items.Fill(collection, position, view.Y);
        FitContent();
        // Near the end there is less below the position than the viewport is high.
        var over = _items.Height - view.Y;
        NormalisedPosition = new(0, over > 0 ? Math.Max(0, 1 - offset / over) : 1);
    }

    /// <summary>The items move as far the other way, since there is one more or one less above them.</summary>
    private void MoveUnseen(float? turned)
    {
        if (turned is not { } way)
            return;
        FitContent();
        Content.Position += new Vector2(0, way);
        Content.Object.ShiftCachedLayer(new(0, -way));
    }

    private void FitContent() => Content.Size = new(Viewport.Width, _items.Height);
}
