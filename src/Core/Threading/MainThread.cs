namespace Orvo.Core;

/// <summary>Posts actions to the thread that runs the frames. The host sets its context.</summary>
public static class MainThread
{
    private static bool _hasEnded;

    /// <summary>The synchronization context of the thread that runs the frames; null before the first frame and after
    /// the last one.</summary>
    public static SynchronizationContext? Context { get; private set; }

    public static bool IsCurrent => Context is null || SynchronizationContext.Current == Context;

    public static void Install(SynchronizationContext? context)
    {
        _hasEnded = context is null;
        Context = context;
        SynchronizationContext.SetSynchronizationContext(context);
    }

    /// <summary>Runs the action in the next frame, in the order of the calls. Before the first frame it runs at once,
    /// after the last one never.</summary>
    public static void Post(Action action)
    {
        if (Context is { } context)
            context.Post(static state => ((Action)state!)(), action);
        else if (!_hasEnded)
            action();
    }
}
