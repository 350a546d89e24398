namespace Orvo.UI;

/// <summary>Navigates when a scene event calls it: to a fixed URL, or to the one that the event passes. An empty URL
/// does nothing.</summary>
public sealed class DeeplinkNavigator : Component
{
    public string? DefaultUrl { get; init; }

    public void Navigate() => NavigateTo(DefaultUrl);

    public void NavigateTo(string? url)
    {
        if (!string.IsNullOrEmpty(url))
            RouterSingleton.PushUrl(url);
    }

    /// <summary>Opens a URL without adding it to the history.</summary>
    public void Route(string? url)
    {
        if (!string.IsNullOrEmpty(url))
            RouterSingleton.Route(url);
    }

    public void Back() => RouterSingleton.PopUrl();

    public void ResetHistory() => RouterSingleton.ResetHistory();
}
