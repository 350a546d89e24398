namespace Backend;

/// <summary>Raises events in order, in a synchronization context, or on pool threads if there is none.</summary>
internal sealed class EventPoster
{
    /// <summary>The context in which events are raised; null for pool threads.</summary>
    public SynchronizationContext? Context { get; set; } = SynchronizationContext.Current;

    private readonly Lock _lock = new();
    private Task _lastEvent = Task.CompletedTask;

    public void Post(Action raise)
    {
        if (Context is { } context)
        {
            context.Post(static state => ((Action)state!)(), raise);
            return;
        }

        lock (_lock)
            _lastEvent = _lastEvent.ContinueWith(_ => Raise(raise), TaskScheduler.Default);
    }

    private static void Raise(Action raise)
    {
        try
        {
            raise();
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, "Cloud event");
        }
    }
}
