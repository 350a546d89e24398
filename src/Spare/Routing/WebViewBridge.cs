namespace Tirro.Shell;

/// <summary>Opens web pages in the browser, without reporting it.</summary>
public sealed class WebViewBridge : Behaviour
{
    public void OpenWebView(string url) => Stage.Running.Host.OpenAddress(url);

    public void CloseWebView() => Log.Message("[WebViewBridge] Closing WebView");
}
