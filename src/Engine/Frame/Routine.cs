namespace Engine;

/// <summary>A coroutine: a running sequence of steps with waits between them.</summary>
public sealed class Routine
{
    private readonly IEnumerator<Wait> _steps;
    private Wait _wait;
    /// <summary>The time at which a wait for seconds ends: unscaled for <see cref="Wait.UnscaledSeconds"/>, scaled for
    /// <see cref="Wait.Seconds"/>.</summary>
    private double _due;
    private bool _isAdvancing;

    internal Routine(Behaviour owner, IEnumerator<Wait> steps)
    {
        Owner = owner;
        _steps = steps;
    }

    public bool IsRunning { get; private set; } = true;

    internal Behaviour Owner { get; }

    internal bool AwaitsEndOfFrame => _wait.Type == Wait.Kind.EndOfFrame;

    internal bool AwaitsRoutine => _wait.Type == Wait.Kind.Routine;

    /// <summary>Stops the routine, and runs its <c>finally</c> blocks. Can be called from inside the routine, and after
    /// its end.</summary>
    public void Stop()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        if (!_isAdvancing)
            Release();
    }

    /// <summary>Runs up to the next wait if the current one is over. Returns whether it ran.</summary>
    internal bool AdvanceIfDue(Clock clock)
    {
        try
        {
            if (!IsDue(clock))
                return false;
        }
        catch (Exception error)
        {
            Fail(error);
            Release();
            return false;
        }

        Advance(clock);
        return true;
    }

    /// <summary>Runs up to the next wait. A routine that throws ends.</summary>
    internal void Advance(Clock clock)
    {
        _isAdvancing = true;
        try
        {
            if (_steps.MoveNext())
            {
                _wait = _steps.Current;
                _due = _wait.DelaySeconds + (_wait.Type == Wait.Kind.UnscaledSeconds ? clock.UnscaledTime : clock.Time);
                if (_wait is { Type: Wait.Kind.Routine, AwaitedObject: Routine { IsRunning: false } })
                    _wait = Wait.NextFrame;
            }
            else
            {
                IsRunning = false;
            }
        }
        catch (Exception error)
        {
            Fail(error);
        }

        _isAdvancing = false;
        if (!IsRunning)
            Release();
    }

    /// <summary>Seconds until the routine continues, or infinity if that depends on something other than
    /// time.</summary>
    internal double SecondsUntilDue(Clock clock) => _wait.Type switch
    {
        Wait.Kind.Seconds => (_due - clock.Time) / clock.Scale,
        Wait.Kind.UnscaledSeconds => _due - clock.UnscaledTime,
        Wait.Kind.Until or Wait.Kind.Promise or Wait.Kind.Routine => double.PositiveInfinity,
        _ => 0,
    };

    private bool IsDue(Clock clock) => _wait.Type switch
    {
        Wait.Kind.Seconds => clock.Time >= _due,
        Wait.Kind.UnscaledSeconds => clock.UnscaledTime >= _due,
        Wait.Kind.Until => ((Func<bool>)_wait.AwaitedObject!)(),
        Wait.Kind.Promise => !((PromiseBase)_wait.AwaitedObject!).IsPending,
        Wait.Kind.Routine => !((Routine)_wait.AwaitedObject!).IsRunning,
        _ => true,
    };

    private void Release()
    {
        try
        {
            _steps.Dispose();
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, Owner.ToString());
        }
    }

    private void Fail(Exception error)
    {
        IsRunning = false;
        LogOutput.WriteException(error, Owner.ToString());
    }
}
