namespace Orvo.Core;

/// <summary>The pauses between retries in seconds: each is twice as long as the one before, up to the
/// longest.</summary>
public sealed class Backoff(double first, double longest = double.PositiveInfinity)
{
    private double _nextSeconds = first;
    private TaskCompletionSource _end = new();

    public TimeSpan Next()
    {
        var pause = TimeSpan.FromSeconds(_nextSeconds);
        _nextSeconds = Math.Min(longest, 2 * _nextSeconds);
        return pause;
    }

    /// <summary>Waits for a pause, which <see cref="EndWait"/> can end early.</summary>
    public Task Wait(TimeSpan pause, TimeProvider time)
    {
        _end = new();
        return Task.WhenAny(Task.Delay(pause, time), _end.Task);
    }

    public void EndWait() => _end.TrySetResult();
}
