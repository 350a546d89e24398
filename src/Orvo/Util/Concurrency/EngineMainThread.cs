namespace Orvo.Core;

/// <summary>Runs actions of any thread on the main thread.</summary>
public static class EngineMainThread
{
    /// <summary>Has to be called first at the start, on the main thread, before any scene is loaded.</summary>
    public static void Initialize() => Contract.Precondition(
        MainThread.Context is { } context && SynchronizationContext.Current == context,
        "Not on the engine's main thread.");

    /// <summary>Runs the action in the next frame. It is lost before the first frame, when <see
    /// cref="MainThread.Post"/> would run it at once, and after the last one.</summary>
    public static void Invoke(Action action) => MainThread.Context?.Post(static state => ((Action)state!)(), action);
}
