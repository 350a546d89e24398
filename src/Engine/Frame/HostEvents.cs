namespace Engine;

/// <summary>Queues the host's events until the next frame: surface size, pause, resume, focus, links, devices,
/// quit.</summary>
public sealed class HostEvents
{
    private readonly Queue<Action<Stage>> _queue = new();
    private readonly Lock _lock = new();

    /// <summary>Called after a change was queued, on the thread that has queued it.</summary>
    internal Action? Posted { get; set; }

    /// <summary>Queues a change, which runs as the next frame begins. Can be called from any thread.</summary>
    public void Post(Action<Stage> change)
    {
        lock (_lock)
            _queue.Enqueue(change);
        Posted?.Invoke();
    }

    internal void Dispatch(Stage stage)
    {
        while (Next() is { } change)
        {
            try
            {
                change(stage);
            }
            catch (Exception error)
            {
                LogOutput.WriteException(error, "Host event");
            }
        }
    }

    private Action<Stage>? Next()
    {
        lock (_lock)
            return _queue.TryDequeue(out var change) ? change : null;
    }
}
