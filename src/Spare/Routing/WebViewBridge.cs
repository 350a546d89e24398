namespace Spare;

/// <summary>Opens web pages in the browser, without reporting it.</summary>
public sealed class WebViewBridge : Behaviour
{
    public void OpenWebView(string url) => Stage.Running.Host.OpenUrl(url);

    /// <summary>Only logs, since the user closes the browser.</summary>
    public void CloseWebView() => Log.Message("[WebViewBridge] Closing WebView");
}
