namespace Orvo.Core;

/// <summary>Runs actions from any thread on the main thread.</summary>
public static class EngineMainThread
{
    /// <summary>Checks that this is the main thread. Called when the app starts.</summary>
    public static void Initialize() => Contract.Precondition(
        MainThread.Context is { } context && SynchronizationContext.Current == context,
        "Not on the engine's main thread.");

    /// <summary>Runs the action in the next frame. Before the first frame the action is lost, while
    /// <see cref="MainThread.Post"/> would run it at once.</summary>
    public static void Invoke(Action action) => MainThread.Context?.Post(static state => ((Action)state!)(), action);
}
