namespace Orvo.UI.Visual;

/// <summary>Has pages, of which one is the current one.</summary>
public interface IPageable
{
    int TotalPages { get; }

    int CurrentPageIndex { get; }

    event Action<int>? OnPageChanged;

    /// <summary>There are other pages now.</summary>
    event Action? OnChanged;
}
