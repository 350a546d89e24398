using Orvo.Core.Container;

namespace Orvo.UI.Visual;

/// <summary>The items of a list that exist: consecutive positions, from the top, in the order of the content's
/// children.</summary>
internal sealed class ShownItems(ScrollList list, Action<IScrollListItem> select)
{
    private readonly RotatableList<IScrollListItem> _items = [];

    /// <summary>Items of the former window, whose objects the new one takes over.</summary>
    private readonly Queue<IScrollListItem> _leaving = new();

    public int Count => _items.Count;

    public IScrollListItem First => _items.Head;

    public IScrollListItem Last => _items.Tail;

    /// <summary>Of all of them, with what is around and between them.</summary>
    public float Height { get; private set; }

    public IScrollListItem this[int index] => _items.FromHead(index);

    /// <summary>Others, from this position on and some above it. How far below the upper end the position is.</summary>
    public float Fill(IScrollListCollection collection, float position, float view)
    {
        for (var i = 0; i < _items.Count; i++)
            _leaving.Enqueue(_items.FromHead(i));
        _items.Clear();

        Height = list.Padding.Top + list.Padding.Bottom;
        position = Math.Max(position, 0);
        var first = (int)MathF.Floor(position);
        var next = Math.Min(first, collection.Count);
        var previous = next - 1;
        var offset = list.Padding.Top;
        // Some go above, or whoever turns back at once would find nothing there.
        var above = list.PreloadFactor * view;
        while (Height < list.ContainerHeightFactor * view && (next < collection.Count || previous >= 0))
        {
            IScrollListItem item;
            if (next < collection.Count && (previous < 0 || offset >= above))
            {
                item = Create(collection, next++);
                if (item.Position == first)
                    offset += (position - first) * (item.Height + list.Spacing);
                _items.Add(item);
            }
            else
            {
                item = Create(collection, previous--);
                item.Transform.Object.MoveToBack();
                offset += item.Height + list.Spacing;
                _items.Insert(0, item);
            }

            Height += item.Height + list.Spacing;
        }

        while (_leaving.TryDequeue(out var left))
            Release(left);
        if (Height > view)
            Height -= list.Spacing;
        return offset;
    }

    /// <summary>The first one comes back after the last. How much less there is above the others now.</summary>
    public float? ScrollDown(IScrollListCollection collection)
    {
        var next = _items.Tail.Position + 1;
        if (next >= collection.Count)
            return null;
        var height = _items.Head.Height;
        Release(_items.Head);
        var item = _items.Head = Create(collection, next);
        _items.RotateRight();
        Height += item.Height - height;
        return height + list.Spacing;
    }

    /// <summary>The last one comes back before the first. How much more there is above the others now.</summary>
    public float? ScrollUp(IScrollListCollection collection)
    {
        var previous = _items.Head.Position - 1;
        if (previous < 0)
            return null;
        _items.RotateLeft();
        Height -= _items.Head.Height;
        Release(_items.Head);
        var item = _items.Head = Create(collection, previous);
        item.Transform.Object.MoveToBack();
        Height += item.Height;
        return item.Height + list.Spacing;
    }

    public void ClearList()
    {
        for (var i = 0; i < _items.Count; i++)
            Release(_items.FromHead(i));
        _items.Clear();
    }

    /// <summary>Shows all anew where they are.</summary>
    public void Update()
    {
        for (var i = 0; i < _items.Count; i++)
            Render(_items[i], _items[i].Position);
    }

    /// <summary>The last child of the content from now on.</summary>
    private IScrollListItem Create(IScrollListCollection collection, int position)
    {
        if (_leaving.TryDequeue(out var left))
            Release(left);
        var item = collection.ItemForPosition(position);
        Render(item, position);
        item.OnSelection += select;
        item.Transform.Object.SetParent(list.Content.Object);
        return item;
    }

    private void Render(IScrollListItem item, int position)
    {
        list.Collection?.RenderItem(item, position);
        item.Transform.SetInset(Edge.Top, 0, item.Height);
        item.Selected = position == list.SelectedPosition;
    }

    /// <summary>Outside the content the object still goes when the list goes.</summary>
    private void Release(IScrollListItem item)
    {
        item.Transform.Object.SetParent(list.Object);
        item.OnSelection -= select;
        list.Collection?.ReleaseItem(item);
    }
}
