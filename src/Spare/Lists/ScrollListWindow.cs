using Orvo.Core.Container;

namespace Orvo.UI.Visual;

/// <summary>The existing items of a list: consecutive positions from top to bottom, in the order of the content's
/// children.</summary>
internal sealed class ScrollListWindow(ScrollList list, Action<IScrollListItem> select)
{
    private readonly RotatableList<IScrollListItem> _items = [];

    /// <summary>Items from before the list was filled again, whose objects are reused.</summary>
    private readonly Queue<IScrollListItem> _reusableItems = new();

    public int Count => _items.Count;

    public IScrollListItem First => _items.Head;

    public IScrollListItem Last => _items.Tail;

    /// <summary>The height of all items, with padding and spacing.</summary>
    public float Height { get; private set; }

    public IScrollListItem this[int index] => _items.FromHead(index);

    /// <summary>Creates the items from this position on, and some above it. Returns the distance of the position from
    /// the upper end.</summary>
    public float Fill(IScrollListCollection collection, float position, float viewHeight)
    {
        for (var i = 0; i < _items.Count; i++)
            _reusableItems.Enqueue(_items.FromHead(i));
        _items.Clear();

        Height = list.Padding.Top + list.Padding.Bottom;
        position = Math.Max(position, 0);
        var first = (int)MathF.Floor(position);
        var next = Math.Min(first, collection.Count);
        var previous = next - 1;
        var offset = list.Padding.Top;
        // Also creates some items above, since the user may scroll back at once.
        var preloadHeight = list.PreloadFactor * viewHeight;
        while (Height < list.ContainerHeightFactor * viewHeight && (next < collection.Count || previous >= 0))
        {
            IScrollListItem item;
            if (next < collection.Count && (previous < 0 || offset >= preloadHeight))
            {
                item = CreateItem(collection, next++);
                if (item.Position == first)
                    offset += (position - first) * (item.Height + list.Spacing);
                _items.Add(item);
            }
            else
            {
                item = CreateItem(collection, previous--);
                item.Transform.Object.MoveToBack();
                offset += item.Height + list.Spacing;
                _items.Insert(0, item);
            }

            Height += item.Height + list.Spacing;
        }

        while (_reusableItems.TryDequeue(out var reusable))
            ReleaseItem(reusable);
        if (Height > viewHeight)
            Height -= list.Spacing;
        return offset;
    }

    /// <summary>Reuses the first item for the position after the last. Returns by how much the height above the other
    /// items has shrunk, or null if the list ends there.</summary>
    public float? MoveFirstToEnd(IScrollListCollection collection)
    {
        var next = _items.Tail.Position + 1;
        if (next >= collection.Count)
            return null;
        var height = _items.Head.Height;
        ReleaseItem(_items.Head);
        var item = _items.Head = CreateItem(collection, next);
        _items.RotateRight();
        Height += item.Height - height;
        return height + list.Spacing;
    }

    /// <summary>Reuses the last item for the position before the first. Returns by how much the height above the other
    /// items has grown, or null if the list begins there.</summary>
    public float? MoveLastToStart(IScrollListCollection collection)
    {
        var previous = _items.Head.Position - 1;
        if (previous < 0)
            return null;
        _items.RotateLeft();
        Height -= _items.Head.Height;
        ReleaseItem(_items.Head);
        var item = _items.Head = CreateItem(collection, previous);
        item.Transform.Object.MoveToBack();
        Height += item.Height;
        return item.Height + list.Spacing;
    }

    public void ClearList()
    {
        for (var i = 0; i < _items.Count; i++)
            ReleaseItem(_items.FromHead(i));
        _items.Clear();
    }

    /// <summary>Updates all items in place.</summary>
    public void Update()
    {
        for (var i = 0; i < _items.Count; i++)
            RenderItem(_items[i], _items[i].Position);
    }

    /// <summary>Creates an item as the last child of the content.</summary>
    private IScrollListItem CreateItem(IScrollListCollection collection, int position)
    {
        if (_reusableItems.TryDequeue(out var reusable))
            ReleaseItem(reusable);
        var item = collection.ItemForPosition(position);
        item.Transform.SetInset(Edge.Top, 0, item.Height);
        RenderItem(item, position);
        item.OnSelection += select;
        item.Transform.Object.SetParent(list.Content.Object);
        return item;
    }

    private void RenderItem(IScrollListItem item, int position)
    {
        list.Collection?.RenderItem(item, position);
        item.Transform.Height = item.Height;
        item.Selected = position == list.SelectedPosition;
    }

    /// <summary>Releases an item. Its object is moved out of the content, but is still destroyed with the
    /// list.</summary>
    private void ReleaseItem(IScrollListItem item)
    {
        item.Transform.Object.SetParent(list.Object);
        item.OnSelection -= select;
        list.Collection?.ReleaseItem(item);
    }
}
