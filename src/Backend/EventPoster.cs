namespace Backend;

/// <summary>Raises events one after the other where the cloud was opened, or on pool threads if no context was
/// there.</summary>
internal sealed class EventPoster
{
    /// <summary>Where events are raised.</summary>
    public SynchronizationContext? Context { get; set; } = SynchronizationContext.Current;

    private readonly Lock _gate = new();
    private Task _last = Task.CompletedTask;

    public void Post(Action raise)
    {
        if (Context is { } context)
        {
            context.Post(static state => ((Action)state!)(), raise);
            return;
        }

        lock (_gate)
            _last = _last.ContinueWith(_ => Raise(raise), TaskScheduler.Default);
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
