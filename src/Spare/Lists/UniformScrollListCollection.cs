namespace Orvo.UI.Visual;

/// <summary>A collection of items with the same height and template.</summary>
public abstract class UniformScrollListCollection<T> : BasicScrollListCollection
{
    /// <summary>Called with the item that the user has selected.</summary>
    public Action<IScrollListItem>? OnSelectedItem { get; set; }

    public IReadOnlyList<T> Data { get; set; } = [];

    public required Template<UniformScrollListItem> ItemTemplate { get; init; }

    public int ItemType { get; init; }

    public required float ItemHeight { get; set; }

    public override int Count => Data.Count;

    public override int TypeForPosition(int position) => ItemType;

    public override float HeightForPosition(int position) => ItemHeight;

    public override IScrollListItem ItemForPosition(int position)
    {
        var item = (UniformScrollListItem?)CachedItemForType(ItemType) ?? MakeItem();
        item.OnUniformScrollListItemSelected += OnSelectedItem;
        AttachItem(item, Data[position]);
        return item;
    }

    public override void RenderItem(IScrollListItem item, int position)
    {
        var uniformItem = (UniformScrollListItem)item;
        uniformItem.Position = position;
        uniformItem.Type = ItemType;
        uniformItem.Height = ItemHeight;
        uniformItem.Object.Name = $"Item {position}";
        RenderItem(uniformItem, Data[position]);
    }

    public override void ReleaseItem(IScrollListItem item)
    {
        var uniformItem = (UniformScrollListItem)item;
        // There may be fewer data than when the item was shown.
        DetachItem(uniformItem, uniformItem.Position < Data.Count ? Data[uniformItem.Position] : default);
        uniformItem.OnUniformScrollListItemSelected -= OnSelectedItem;
        base.ReleaseItem(item);
    }

    /// <summary>Called before an item shows this value.</summary>
    protected virtual void AttachItem(UniformScrollListItem item, T value) { }

    protected virtual void RenderItem(UniformScrollListItem item, T value) { }

    /// <summary>Called when an item no longer shows this value, which is null if it was removed.</summary>
    protected virtual void DetachItem(UniformScrollListItem item, T? value) { }

    protected override void DestroyItem(IScrollListItem item) => item.Transform.Object.Destroy();

    private UniformScrollListItem MakeItem()
    {
        var itemObject = ItemTemplate();
        return itemObject.Get<UniformScrollListItem>() ??
            throw new InvalidOperationException(
                $"The template's object \"{itemObject.Name}\" has no {nameof(UniformScrollListItem)}.");
    }
}
