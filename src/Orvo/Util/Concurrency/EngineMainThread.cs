namespace Orvo.Core;

/// Brings results from any thread back to the main thread.
public static class EngineMainThread
{
    /// The first thing at start, on the main thread, before any scene loads.
    public static void Initialize() => Contract.Precondition(
        MainThread.Context is { } context && SynchronizationContext.Current == context,
        "Not on the engine's main thread.");

    /// Runs the action among the callbacks of a coming frame. Where no frames run it is lost.
    public static void Invoke(Action action) => MainThread.Context?.Post(static state => ((Action)state!)(), action);
}
