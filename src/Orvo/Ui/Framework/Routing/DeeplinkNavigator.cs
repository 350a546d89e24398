namespace Orvo.UI;

/// <summary>Leads scene events to one place, or to whichever they name; no place is none.</summary>
public sealed class DeeplinkNavigator : Component
{
    public string? DefaultUrl { get; init; }

    public void Navigate() => NavigateTo(DefaultUrl);

    public void NavigateTo(string? url)
    {
        if (!string.IsNullOrEmpty(url))
            RouterSingleton.PushUrl(url);
    }

    public void Route(string? url)
    {
        if (!string.IsNullOrEmpty(url))
            RouterSingleton.Route(url);
    }

    public void Back() => RouterSingleton.PopUrl();

    public void ResetHistory() => RouterSingleton.ResetHistory();
}
