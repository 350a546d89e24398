using System.Collections.Concurrent;

namespace Backend.Tests;

/// <summary>Keeps what is posted until a test runs it, as the frames of the application do.</summary>
internal sealed class Frame : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Callback, object? State)> _posted = [];

    /// <summary>Does something as if a frame had called it.</summary>
    public T Inside<T>(Func<T> call)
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
