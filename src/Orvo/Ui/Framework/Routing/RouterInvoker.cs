namespace Orvo.UI;

/// <summary>Navigates when a scene event, such as the click of a button, calls it. Unlike <see
/// cref="DeeplinkNavigator"/>, it always needs a URL from the event.</summary>
public sealed class RouterInvoker : Component
{
    /// <summary>Opens a URL without adding it to the history.</summary>
    public void Route(string url) => RouterSingleton.Route(url);

    public void PushUrl(string url) => RouterSingleton.PushUrl(url);

    public void PopUrl() => RouterSingleton.PopUrl();

    public void ReplaceUrl(string url) => RouterSingleton.ReplaceCurrentUrl(url, true);

    public void ResetHistory() => RouterSingleton.ResetHistory();
}
