namespace Orvo.UI;

/// An event with the name that addresses call it by.
public sealed record EngineEventRoute(string Id)
{
    public SceneEvent OnRoute { get; } = new();
}
