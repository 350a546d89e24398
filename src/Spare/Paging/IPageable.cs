namespace Orvo.UI.Visual;

/// <summary>Something with several pages, of which one is current.</summary>
public interface IPageable
{
    int TotalPages { get; }

    int CurrentPageIndex { get; }

    event Action<int>? OnPageChanged;

    /// <summary>Raised when the pages have changed.</summary>
    event Action? OnChanged;
}
