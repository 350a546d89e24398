namespace Tirro.Shell;

/// <summary>Opens web pages outside the application without a report.</summary>
public sealed class WebViewBridge : Behaviour
{
    public void OpenWebView(string url) => Stage.Running.Host.OpenAddress(url);

    public void CloseWebView() => Log.Message("[WebViewBridge] Closing WebView");
}
