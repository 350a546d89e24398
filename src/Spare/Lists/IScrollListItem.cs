namespace Orvo.UI.Visual;

/// <summary>An object that shows one position of a list.</summary>
public interface IScrollListItem
{
    /// <summary>Called when the item becomes selected.</summary>
    Action<IScrollListItem>? OnSelection { get; set; }

    /// <summary>The type of the item. Items of the same type can be reused for one another.</summary>
    int Type { get; }

    int Position { get; }

    float Height { get; }

    RectNode Transform { get; }

    bool Selected { get; set; }
}
