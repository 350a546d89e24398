namespace Orvo.UI.Visual;

/// <summary>What a list shows, as much of it as it asks for.</summary>
public interface IScrollListCollection
{
    /// <summary>Called when the data is another one.</summary>
    Action<IScrollListCollection>? OnCollectionChanged { get; set; }

    int Count { get; }

    int TypeForPosition(int position);

    float HeightForPosition(int position);

    /// <summary>A used or a new object.</summary>
    IScrollListItem ItemForPosition(int position);

    void RenderItem(IScrollListItem item, int position);

    /// <summary>The list no longer shows it.</summary>
    void ReleaseItem(IScrollListItem item);
}
