using System.Globalization;

namespace Tirro.Shell;

/// <summary>Scrolls a page to the position that its URL asks for, and removes that from the URL, so that it happens
/// once.</summary>
public sealed class ScrollFromUrlParameter : BasicBehaviour, IPageOpened
{
    private Routine? _scrolling;

    public string ParameterKey { get; init; } = "scroll";

    /// <summary>The delay before it scrolls, in seconds. The page needs that time to create its cards.</summary>
    public float ScrollDelay { get; init; } = 0.5f;

    public void Opened(Url url) => CheckAndScrollFromUrl(RouterSingleton.CurrentUrl);

    /// <summary>Scrolls to the position in a URL's parameter, from 1, the top, to 0, the end.</summary>
    public void CheckAndScrollFromUrl(string url)
    {
        foreach (var (name, value) in RouterSingleton.GetUrlParameters(url))
        {
            if (name == ParameterKey && float.TryParse(value, CultureInfo.InvariantCulture, out var position)
                && float.IsFinite(position))
            {
                _scrolling?.Stop();
                _scrolling = CoroutineHost.InvokeDelayed(ScrollDelay, () => Scroll(Math.Clamp(position, 0, 1)));
                RemoveScrollParameterFromUrl(url);
                return;
            }
        }
    }

    public void RemoveScrollParameterFromUrl(string url)
    {
        if (url.Contains('?'))
        {
            RouterSingleton.ReplaceCurrentUrl(RouterSingleton.ReplaceUrlParameters(
                url, RouterSingleton.GetUrlParameters(url).Where(pair => pair.Name != ParameterKey)), route: false);
        }
    }

    protected override void StartStep() => CheckAndScrollFromUrl(RouterSingleton.CurrentUrl);

    private void Scroll(float position)
    {
        if (!Exists || Object.GetAbove<ContentLoaderMixin>() is not { BrowserScroller: { } scroller } loader)
            return;
        scroller.KillScroller();
        loader.ScrollToPosition(position);
    }
}
