namespace Orvo.UI.Visual;

/// <summary>An object that shows one position of a list at a time.</summary>
public interface IScrollListItem
{
    /// <summary>Called when the item becomes selected.</summary>
    Action<IScrollListItem>? OnSelection { get; set; }

    /// <summary>Items of one type can stand in for one another.</summary>
    int Type { get; }

    int Position { get; }

    float Height { get; }

    RectNode Transform { get; }

    bool Selected { get; set; }
}
