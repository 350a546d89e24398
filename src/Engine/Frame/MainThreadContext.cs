namespace Engine;

/// <summary>Queues callbacks from any thread, and runs them once a frame in their order. Those that they post wait for
/// the next frame.</summary>
internal sealed class MainThreadContext : SynchronizationContext
{
    private readonly object _lock = new();
    private List<(SendOrPostCallback Callback, object? State)> _posted = [];
    private List<(SendOrPostCallback Callback, object? State)> _running = [];

    /// <summary>Called after a callback was posted, on the thread that has posted it.</summary>
    public Action? Posted { get; set; }

    public override void Post(SendOrPostCallback d, object? state)
    {
        lock (_lock)
        {
            _posted.Add((d, state));
            Monitor.Pulse(_lock);
        }

        Posted?.Invoke();
    }

    /// <summary>Waits until a callback is posted. Returns false if none came in this time.</summary>
    public bool Wait(TimeSpan timeout)
    {
        lock (_lock)
            return _posted.Count > 0 || Monitor.Wait(_lock, timeout);
    }

    /// <summary>Runs the callback and waits for its end: at once on the main thread, in the next frame from other
    /// threads.</summary>
    public override void Send(SendOrPostCallback d, object? state)
    {
        if (Current == this)
        {
            d(state);
            return;
        }

        TaskCompletionSource done = new();
        Post(_ =>
        {
            try
            {
                d(state);
                done.SetResult();
            }
            catch (Exception error)
            {
                done.SetException(error);
            }
        }, null);
        done.Task.GetAwaiter().GetResult();
    }

    public override SynchronizationContext CreateCopy() => this;

    public void Run()
    {
        lock (_lock)
            (_posted, _running) = (_running, _posted);
        foreach (var (callback, state) in _running)
        {
            try
            {
                callback(state);
            }
            catch (Exception error)
            {
                LogOutput.WriteException(error, "Posted callback");
            }
        }

        _running.Clear();
    }
}
