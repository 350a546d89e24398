namespace Orvo.Core;

/// <summary>The pauses between retries in seconds: each is twice as long as the one before, up to the
/// longest.</summary>
public sealed class Backoff(double firstSeconds, double maxSeconds = double.PositiveInfinity)
{
    private double _nextSeconds = firstSeconds;
    private TaskCompletionSource _waitEnd = new();

    public TimeSpan NextPause()
    {
        var pause = TimeSpan.FromSeconds(_nextSeconds);
        _nextSeconds = Math.Min(maxSeconds, 2 * _nextSeconds);
        return pause;
    }

    /// <summary>Waits for a pause, which <see cref="EndWait"/> can end early. If that was called since the last one, as
    /// during an attempt, there is no pause.</summary>
    public async Task Wait(TimeSpan pause, TimeProvider time)
    {
        await Task.WhenAny(Task.Delay(pause, time), _waitEnd.Task);
        _waitEnd = new();
    }

    public void EndWait() => _waitEnd.TrySetResult();
}
