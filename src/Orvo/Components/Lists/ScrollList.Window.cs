namespace Orvo.UI.Visual;

/// <summary>Which items exist.</summary>
public sealed partial class ScrollList
{
    /// <summary>Items of the former window, whose objects the new one takes over.</summary>
    private readonly Queue<IScrollListItem> _leaving = new();

    private Action<IScrollListItem>? _select;
    private float? _renderFromPosition;
    private bool _needsRender;
    private float _containerHeight;
    private Vector2 _renderedSize;

    /// <summary>How many times as high as the viewport the existing part of the list is.</summary>
    public float ContainerHeightFactor { get; set => SetFactor(ref field, value); } = 8;

    /// <summary>How many viewports' height stays between the viewport and either end of that part.</summary>
    public float PreloadFactor { get; set => SetFactor(ref field, value); } = 1;

    /// <summary>Shows the list from here at the end of this frame.</summary>
    public void RenderListFromPosition(float position) => (_renderFromPosition, _needsRender) = (position, true);

    void ISizeChanged.SizeChanged()
    {
        if (_collection is not null && Viewport.Size != _renderedSize)
            Render(_renderFromPosition ?? (_items.Count > 0 ? ScrollPosition : 0));
    }

    protected override void UpdateStep()
    {
        if (IsDragging || _needsRender || _collection is null || _items.Count == 0)
            return;
        var (offset, view) = (Content.Position.Y, Viewport.Height);
        if (offset > (ContainerHeightFactor - PreloadFactor - 1) * view)
            RotateItemsFirstToLast();
        else if (offset < PreloadFactor * view)
            RotateItemsLastToFirst();
    }

    protected override void LateStep()
    {
        base.LateStep();
        if (!_needsRender)
            return;
        Render(_renderFromPosition ?? 0);
    }

    private void SetFactor(ref float field, float value)
    {
        if (field == value)
            return;
        field = value;
        _needsRender = true;
    }

    private void Render(float position)
    {
        (_renderFromPosition, _needsRender) = (null, false);
        if (_collection is not { } collection)
            return;
        for (var i = 0; i < _items.Count; i++)
            _leaving.Enqueue(_items.FromHead(i));
        _items.Clear();

        var view = _renderedSize = Viewport.Size;
        _containerHeight = Padding.Top + Padding.Bottom;
        position = Math.Max(position, 0);
        var first = (int)MathF.Floor(position);
        var next = Math.Min(first, collection.Count);
        var previous = next - 1;
        var offset = Padding.Top;
        // Some go above, or whoever turns back at once would find nothing there.
        var above = PreloadFactor * view.Y;
        while (_containerHeight < ContainerHeightFactor * view.Y && (next < collection.Count || previous >= 0))
        {
            IScrollListItem item;
            if (next < collection.Count && (previous < 0 || offset >= above))
            {
                item = CreateItem(next++);
                if (item.Position == first)
                    offset += (position - first) * (item.Height + Spacing);
                _items.Add(item);
            }
            else
            {
                item = CreateItem(previous--);
                item.Transform.Object.MoveToBack();
                offset += item.Height + Spacing;
                _items.Insert(0, item);
            }

            _containerHeight += item.Height + Spacing;
        }

        while (_leaving.TryDequeue(out var left))
            Release(left);
        if (_containerHeight > view.Y)
            _containerHeight -= Spacing;
        FitContent();
        // Near the end there is less below the position than the viewport is high.
        var over = _containerHeight - view.Y;
        NormalisedPosition = new(0, over > 0 ? Math.Max(0, 1 - offset / over) : 1);
    }

    private void RotateItemsFirstToLast()
    {
        var next = _items.Tail.Position + 1;
        if (next >= _collection?.Count)
            return;
        var height = _items.Head.Height;
        Release(_items.Head);
        var item = _items.Head = CreateItem(next);
        _items.RotateRight();
        _containerHeight += item.Height - height;
        MoveUnseen(-height - Spacing);
    }

    private void RotateItemsLastToFirst()
    {
        var previous = _items.Head.Position - 1;
        if (previous < 0)
            return;
        _items.RotateLeft();
        _containerHeight -= _items.Head.Height;
        Release(_items.Head);
        var item = _items.Head = CreateItem(previous);
        item.Transform.Object.MoveToBack();
        _containerHeight += item.Height;
        MoveUnseen(item.Height + Spacing);
    }

    /// <summary>The items move as far the other way, since there is one more or one less above them.</summary>
    private void MoveUnseen(float way)
    {
        FitContent();
        Content.Position += new Vector2(0, way);
        Content.Object.ShiftPicture(new(0, -way));
    }

    private void FitContent() => Content.Size = new(Viewport.Width, _containerHeight);

    private void Clear()
    {
        for (var i = 0; i < _items.Count; i++)
            Release(_items.FromHead(i));
        _items.Clear();
    }

    /// <summary>The last child of the content from now on.</summary>
    private IScrollListItem CreateItem(int position)
    {
        if (_leaving.TryDequeue(out var left))
            Release(left);
        var item = _collection!.ItemForPosition(position);
        RenderItem(item, position);
        item.OnSelection += _select ??= Select;
        item.Transform.Object.SetParent(Content.Object);
        return item;
    }

    private void RenderItem(IScrollListItem item, int position)
    {
        _collection?.RenderItem(item, position);
        item.Transform.SetInset(Edge.Top, 0, item.Height);
        item.Selected = position == _selectedPosition;
    }

    /// <summary>Outside the content the object still goes when the list goes.</summary>
    private void Release(IScrollListItem item)
    {
        item.Transform.Object.SetParent(Object);
        item.OnSelection -= _select;
        _collection?.ReleaseItem(item);
    }
}
