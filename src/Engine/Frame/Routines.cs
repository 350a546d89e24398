namespace Engine;

/// All routines, in order of starting.
public sealed class Routines
{
    private readonly List<Routine> _all = [];

    internal Routine Start(Behaviour owner, IEnumerator<Wait> steps)
    {
        var routine = new Routine(owner, steps);
        if (!owner.Object.ActiveInTree)
        {
            Log.Warning($"{owner}: a routine can't start on an inactive object");
            routine.Stop();
            return routine;
        }

        routine.Advance(Stage.Running.Clock);
        if (routine.IsRunning)
            _all.Add(routine);
        return routine;
    }

    internal void Run(Clock clock) => Run(clock, endOfFrame: false);

    internal void RunEndOfFrame() => Run(Stage.Running.Clock, endOfFrame: true);

    internal void StopAll(Behaviour owner)
    {
        foreach (var routine in _all)
            if (routine.Owner == owner)
                routine.Stop();
    }

    /// Ends the routines of all these components, whose objects are no longer active.
    internal void StopBelow(List<Component> components)
    {
        if (_all.Count == 0)
            return;
        foreach (var routine in _all)
            if (!routine.Owner.Object.ActiveInTree && components.Contains(routine.Owner))
                routine.Stop();
    }

    private void Run(Clock clock, bool endOfFrame)
    {
        var count = _all.Count;
        for (var i = 0; i < count; i++)
        {
            var routine = _all[i];
            if (routine.IsRunning && routine.AtEndOfFrame == endOfFrame && !routine.Owner.Object.Doomed && IsDue(routine, clock))
                routine.Advance(clock);
        }

        _all.RemoveAll(static r => !r.IsRunning);
    }

    private static bool IsDue(Routine routine, Clock clock)
    {
        try
        {
            return routine.IsDue(clock);
        }
        catch (Exception error)
        {
            routine.Stop();
            LogOutput.WriteException(error, routine.Owner.ToString());
            return false;
        }
    }
}
