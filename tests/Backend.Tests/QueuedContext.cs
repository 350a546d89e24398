using System.Collections.Concurrent;

namespace Backend.Tests;

/// <summary>Collects posted callbacks until the test runs them, like the frames of the application.</summary>
internal sealed class QueuedContext : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Callback, object? State)> _posted = [];

    /// <summary>Runs a function on this context, like a frame.</summary>
    public T Invoke<T>(Func<T> call)
    {
        SetSynchronizationContext(this);
        try
        {
            return call();
        }
        finally
        {
            SetSynchronizationContext(null);
        }
    }

    public override void Post(SendOrPostCallback d, object? state) => _posted.Enqueue((d, state));

    public void Run()
    {
        while (_posted.TryDequeue(out var posted))
            posted.Callback(posted.State);
    }
}
