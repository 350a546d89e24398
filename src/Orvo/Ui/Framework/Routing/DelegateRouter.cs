namespace Orvo.UI;

public sealed class EngineEventWithUrl : SceneEvent<Url>;

/// <summary>Calls its listeners with the last segment of a URL, usually to open a page.</summary>
public class DelegateRouter : RouterComponent
{
    public SceneEvent<string> OnDispatch { get; } = new();

    public EngineEventWithUrl OnDispatchUrl { get; } = new();

    public override Promise Dispatch(string uri, string file) => Promise.Resolved().Then(() =>
    {
        OnDispatch.Raise(file);
        OnDispatchUrl.Raise(Url.Parse(file));
    });
}
