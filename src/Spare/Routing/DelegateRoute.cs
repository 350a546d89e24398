namespace Orvo.UI;

/// <summary>The listeners for URLs that match a regular expression.</summary>
/// <param name="Id">The regular expression.</param>
public sealed record DelegateRoute(string Id)
{
    public SceneEvent<string> OnDispatch { get; } = new();

    public EngineEventWithUrl OnDispatchUrl { get; } = new();
}
