namespace Orvo.Core;

/// <summary>Brings results from any thread back to the main thread.</summary>
public static class EngineMainThread
{
    /// <summary>The first thing at start, on the main thread, before any scene loads.</summary>
    public static void Initialize() => Contract.Precondition(
        MainThread.Context is { } context && SynchronizationContext.Current == context,
        "Not on the engine's main thread.");

    /// <summary>Runs the action among the callbacks of a coming frame. Where no frames run it is lost.</summary>
    public static void Invoke(Action action) => MainThread.Context?.Post(static state => ((Action)state!)(), action);
}
