namespace Orvo.Core;

/// <summary>The thread that runs the frames. The host installs its context; everybody else only posts to it.</summary>
public static class MainThread
{
    private static bool _hasEnded;

    /// <summary>Current during the whole frame. Awaits begun there resume there.</summary>
    public static SynchronizationContext? Context { get; private set; }

    public static bool IsCurrent => Context is null || SynchronizationContext.Current == Context;

    public static void Install(SynchronizationContext? context)
    {
        _hasEnded = context is null;
        Context = context;
        SynchronizationContext.SetSynchronizationContext(context);
    }

    /// <summary>Runs the action in the next frame, in posting order; at once where frames have never run, and no more
    /// after the last one.</summary>
    public static void Post(Action action)
    {
        if (Context is { } context)
            context.Post(static state => ((Action)state!)(), action);
        else if (!_hasEnded)
            action();
    }
}
