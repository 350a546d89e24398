namespace Orvo.UI;

/// Listeners for whatever matches a regular expression.
public sealed record DelegateRoute(string Id)
{
    public SceneEvent<string> OnDispatch { get; } = new();

    public EngineEventWithUrl OnDispatchUrl { get; } = new();
}
