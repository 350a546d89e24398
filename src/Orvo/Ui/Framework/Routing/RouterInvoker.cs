namespace Orvo.UI;

/// <summary>Navigates when a button or another scene event calls it. In a <see cref="DeeplinkNavigator"/> the
/// address can be fixed or empty.</summary>
public sealed class RouterInvoker : Component
{
    public void Route(string url) => RouterSingleton.Route(url);

    public void PushUrl(string url) => RouterSingleton.PushUrl(url);

    public void PopUrl() => RouterSingleton.PopUrl();

    public void ReplaceUrl(string url) => RouterSingleton.ReplaceCurrentUrl(url, true);

    public void ResetHistory() => RouterSingleton.ResetHistory();
}
