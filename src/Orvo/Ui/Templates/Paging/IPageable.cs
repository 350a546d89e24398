namespace Orvo.UI.Visual;

/// Has pages, of which one is the current one.
public interface IPageable
{
    int TotalPages { get; }

    int CurrentPageIndex { get; }

    event Action<int>? OnPageChanged;

    /// There are other pages now.
    event Action? OnChanged;
}
