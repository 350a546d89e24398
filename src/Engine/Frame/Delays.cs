namespace Engine;

/// <summary>Runs actions after some scaled seconds, even if the caller's object is destroyed meanwhile.</summary>
public sealed class Delays
{
    /// <summary>Sorted by the time when they are due, then by the order of the calls.</summary>
    private readonly List<DelayedCall> _waiting = [];

    private readonly List<DelayedCall> _due = [];

    /// <summary>Runs the action after this many scaled seconds, unless the returned call is cancelled.</summary>
    public DelayedCall Call(float seconds, Action action)
    {
        var call = new DelayedCall(Stage.Running.Clock.Time + seconds, action);
        var index = _waiting.Count;
        while (index > 0 && _waiting[index - 1].DueTime > call.DueTime)
            index--;
        _waiting.Insert(index, call);
        return call;
    }

    /// <summary>Seconds until the next call is due.</summary>
    internal double SecondsUntilNext(Clock clock) =>
        _waiting.Count == 0 ? double.PositiveInfinity : (_waiting[0].DueTime - clock.Time) / clock.Scale;

    internal void Run(Clock clock)
    {
        var count = 0;
        while (count < _waiting.Count && _waiting[count].DueTime <= clock.Time)
            count++;
        if (count == 0)
            return;
        // Actions that are added by these wait for the next frame, even without a delay.
        _due.AddRange(_waiting[..count]);
        _waiting.RemoveRange(0, count);
        foreach (var call in _due)
            call.Run();
        _due.Clear();
    }
}
