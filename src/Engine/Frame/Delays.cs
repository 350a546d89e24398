namespace Engine;

/// Calls after so many scaled seconds, whatever becomes of the caller's object.
public sealed class Delays
{
    private readonly List<DelayedCall> _calls = [];

    public DelayedCall Call(float seconds, Action action)
    {
        var call = new DelayedCall(Stage.Running.Clock.Time + seconds, action);
        _calls.Add(call);
        return call;
    }

    internal void Run(Clock clock)
    {
        var count = _calls.Count;
        for (var i = 0; i < count; i++)
            if (_calls[i] is { Action: not null } call && clock.Time >= call.Due)
                call.Run();
        _calls.RemoveAll(static c => c.Action is null);
    }
}
