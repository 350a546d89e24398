namespace Engine;

/// A running sequence of steps with waits in between; a handle to stop it.
public sealed class Routine
{
    private readonly IEnumerator<Wait> _steps;
    private Wait _wait;
    private double _due;

    internal Routine(Behaviour owner, IEnumerator<Wait> steps)
    {
        Owner = owner;
        _steps = steps;
    }

    public bool IsRunning { get; private set; } = true;

    internal Behaviour Owner { get; }

    internal bool AtEndOfFrame => _wait.What == Wait.Kind.EndOfFrame;

    /// Also from inside the routine, and after its end.
    public void Stop()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
    }


    internal bool IsDue(Clock clock) => _wait.What switch
    {
        Wait.Kind.Seconds => clock.Time >= _due,
        Wait.Kind.RealSeconds => clock.UnscaledTime >= _due,
        Wait.Kind.Until => ((Func<bool>)_wait.Source!)(),
        Wait.Kind.Promise => !((PromiseBase)_wait.Source!).IsPending,
        _ => true,
    };

    /// Runs up to the next wait. A routine that throws ends.
    internal void Advance(Clock clock)
    {
        try
        {
            if (!_steps.MoveNext())
            {
                IsRunning = false;
                return;
            }

            _wait = _steps.Current;
            _due = _wait.Time + (_wait.What == Wait.Kind.RealSeconds ? clock.UnscaledTime : clock.Time);
        }
        catch (Exception error)
        {
            IsRunning = false;
            LogOutput.WriteException(error, Owner.ToString());
        }
    }
}
