namespace Orvo.UI.Visual;

/// <summary>The items of a list, which are created on request. A position is an index in the collection.</summary>
public interface IScrollListCollection
{
    /// <summary>Called when the data have changed.</summary>
    Action<IScrollListCollection>? OnCollectionChanged { get; set; }

    int Count { get; }

    int TypeForPosition(int position);

    float HeightForPosition(int position);

    /// <summary>Returns a reused or a new item.</summary>
    IScrollListItem ItemForPosition(int position);

    /// <summary>Makes the item show the data at this position.</summary>
    void RenderItem(IScrollListItem item, int position);

    /// <summary>Takes back an item that the list no longer shows.</summary>
    void ReleaseItem(IScrollListItem item);
}
