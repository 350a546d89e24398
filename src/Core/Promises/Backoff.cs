namespace Orvo.Core;

/// <summary>The pauses between one try and the next, in seconds: each is twice as long as the one before, up to the
/// longest.</summary>
public sealed class Backoff(double first, double longest = double.PositiveInfinity)
{
    private double _next = first;
    private TaskCompletionSource _end = new();

    public TimeSpan Next()
    {
        var pause = TimeSpan.FromSeconds(_next);
        _next = Math.Min(longest, 2 * _next);
        return pause;
    }

    /// <summary>Lets a pause go by that <see cref="CutShort"/> can end.</summary>
    public Task Pass(TimeSpan pause, TimeProvider time)
    {
        _end = new();
        return Task.WhenAny(Task.Delay(pause, time), _end.Task);
    }

    public void CutShort() => _end.TrySetResult();
}
