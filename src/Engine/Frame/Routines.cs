namespace Engine;

/// <summary>Runs all routines, in the order in which they were started.</summary>
public sealed class Routines
{
    private readonly List<Routine> _all = [];

    internal Routine Start(Behaviour owner, IEnumerator<Wait> steps)
    {
        var routine = new Routine(owner, steps);
        if (!owner.Exists || !owner.Object.ActiveInTree)
        {
            Log.Warning($"{owner}: a routine can't start on an inactive object");
            routine.Stop();
            return routine;
        }

        _all.Add(routine);
        routine.Advance(Stage.Running.Clock);
        return routine;
    }

    /// <summary>Seconds until the next routine continues. Those that wait for something other than time don't
    /// count.</summary>
    internal double SecondsUntilNext(Clock clock)
    {
        var next = double.PositiveInfinity;
        foreach (var routine in _all)
            next = Math.Min(next, routine.SecondsUntilDue(clock));
        return next;
    }

    internal void Run(Clock clock) => Run(clock, endOfFrame: false);

    internal void RunEndOfFrame(Clock clock) => Run(clock, endOfFrame: true);

    internal void StopAll(Behaviour owner)
    {
        for (var i = 0; i < _all.Count; i++)
        {
            if (_all[i].Owner == owner)
                _all[i].Stop();
        }
    }

    /// <summary>Stops the routines whose object is no longer active.</summary>
    internal void StopInactive()
    {
        for (var i = 0; i < _all.Count; i++)
        {
            if (!_all[i].Owner.Object.ActiveInTree)
                _all[i].Stop();
        }
    }

    private void Run(Clock clock, bool endOfFrame)
    {
        var count = _all.Count;
        for (var i = 0; i < count; i++)
        {
            if (_all[i] is { AwaitsRoutine: false } routine && routine.AwaitsEndOfFrame == endOfFrame
                && CanRun(routine))
            {
                routine.AdvanceIfDue(clock);
            }
        }

        while (ResumeDependents(clock))
        {
        }

        _all.RemoveAll(static r => !r.IsRunning);
    }

    /// <summary>Continues the routines that have waited for the end of another one. Returns whether there were
    /// any.</summary>
    private bool ResumeDependents(Clock clock)
    {
        var any = false;
        for (var i = 0; i < _all.Count; i++)
        {
            if (_all[i] is { AwaitsRoutine: true } routine && CanRun(routine))
                any |= routine.AdvanceIfDue(clock);
        }

        return any;
    }

    private static bool CanRun(Routine routine) => routine.IsRunning && !routine.Owner.Object.IsPendingDestroy;
}
