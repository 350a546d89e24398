namespace Orvo.UI.Visual;

/// What a list shows, as much of it as it asks for.
public interface IScrollListCollection
{
    /// Called when the data is another one.
    Action<IScrollListCollection>? OnCollectionChanged { get; set; }

    int Count { get; }

    int TypeForPosition(int position);

    float HeightForPosition(int position);

    /// A used or a new object.
    IScrollListItem ItemForPosition(int position);

    void RenderItem(IScrollListItem item, int position);

    /// The list no longer shows it.
    void ReleaseItem(IScrollListItem item);
}
