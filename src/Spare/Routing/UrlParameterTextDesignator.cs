using System.Text.RegularExpressions;

namespace Spare;

/// <summary>Raises an event with the value of a query parameter whenever a URL that matches a pattern was
/// opened.</summary>
public sealed class UrlParameterTextDesignator : LifecycleBehaviour
{
    private Regex? _pattern;

    public string ShowWhenUrlMatchesRegex { get; set; } = "";

    /// <summary>Whether the pattern is for URLs that are ignored.</summary>
    public bool InvertRegex { get; set; }

    public string UrlParameterName { get; set; } = "";

    public EngineEventWithString OnStringChanged { get; init; } = new();

    public void SetUrl(string url)
    {
        _pattern ??= new(ShowWhenUrlMatchesRegex);
        if (_pattern.IsMatch(url) == InvertRegex)
            return;
        var value = RouterSingleton.CurrentUrlParameters
            .FirstOrDefault(pair => pair.Name == UrlParameterName && pair.Value.Length > 0).Value;
        if (value is not null)
            OnStringChanged.Raise(value);
    }

    protected override void WakeStep() => RouterSingleton.ReadyPromise.Then(router =>
    {
        if (!Exists)
            return;
        if (RouterSingleton.Bookmark.Count > 0)
            SetUrl(RouterSingleton.CurrentUrl);
        SubscribeUntilDestroy(router.OnInternalUrlOpened, SetUrl);
    });
}
