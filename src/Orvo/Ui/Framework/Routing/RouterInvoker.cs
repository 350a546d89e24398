namespace Orvo.UI;

/// <summary>Lets buttons and scene events navigate.</summary>
public sealed class RouterInvoker : Component
{
    public void Route(string url) => RouterSingleton.Route(url);

    public void PushUrl(string url) => RouterSingleton.PushUrl(url);

    public void PopUrl() => RouterSingleton.PopUrl();

    public void ReplaceUrl(string url) => RouterSingleton.ReplaceCurrentUrl(url, true);

    public void ResetHistory() => RouterSingleton.ResetHistory();
}
