namespace Orvo.UI;

/// <summary>Listeners for whatever matches a regular expression.</summary>
public sealed record DelegateRoute(string Id)
{
    public SceneEvent<string> OnDispatch { get; } = new();

    public EngineEventWithUrl OnDispatchUrl { get; } = new();
}
