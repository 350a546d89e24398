namespace Orvo.UI;

/// <summary>The listeners for addresses that match a regular expression.</summary>
public sealed record DelegateRoute(string Id)
{
    public SceneEvent<string> OnDispatch { get; } = new();

    public EngineEventWithUrl OnDispatchUrl { get; } = new();
}
