namespace Orvo.UI.Visual;

/// An object that shows one position of a list at a time.
public interface IScrollListItem
{
    /// Called when the item becomes selected.
    Action<IScrollListItem>? OnSelection { get; set; }

    /// Items of one type can stand in for one another.
    int Type { get; }

    int Position { get; }

    float Height { get; }

    RectNode Transform { get; }

    bool Selected { get; set; }
}
