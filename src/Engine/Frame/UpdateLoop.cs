namespace Engine;

/// <summary>Runs the frame steps of the enabled behaviours, in the order in which they were enabled. One that is
/// enabled during a step joins from the next step on.</summary>
internal sealed class UpdateLoop
{
    /// <summary>A list for each <see cref="StepOrder"/>.</summary>
    private readonly List<Entry>[] _running = [[], [], []];
    private readonly int[] _counts = new int[3];
    private readonly Queue<Entry> _starting = new();

    /// <summary>An enabled behaviour. When it is disabled, its id changes, and the entry becomes invalid.</summary>
    private readonly record struct Entry(Behaviour Behaviour, int Id)
    {
        public bool IsInvalid => Behaviour.UpdateEntryId != Id;
    }

    public void Enter(Behaviour behaviour)
    {
        var entry = new Entry(behaviour, ++behaviour.UpdateEntryId);
        _running[(int)behaviour.Order].Add(entry);
        if (!behaviour.Started)
            _starting.Enqueue(entry);
    }

    /// <summary>Runs the start steps that are due. Returns false if there were none.</summary>
    public bool RunStartSteps()
    {
        var any = false;
        while (_starting.TryDequeue(out var entry))
        {
            if (entry.IsInvalid || entry.Behaviour.Object.IsPendingDestroy)
                continue;
            any = true;
            entry.Behaviour.Started = true;
            Run(entry.Behaviour, static b => b.StartStep());
        }

        return any;
    }

    public void Run(Action<Behaviour> step)
    {
        for (var order = 0; order < _running.Length; order++)
            _counts[order] = _running[order].Count;
        for (var order = 0; order < _running.Length; order++)
            Run(_running[order], _counts[order], step);
    }

    public static void Run(Behaviour behaviour, Action<Behaviour> step)
    {
        try
        {
            step(behaviour);
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, behaviour.ToString());
        }
    }

    private static void Run(List<Entry> entries, int count, Action<Behaviour> step)
    {
        var hasInvalid = false;
        for (var i = 0; i < count; i++)
        {
            var entry = entries[i];
            if (entry.IsInvalid)
                hasInvalid = true;
            else if (entry.Behaviour is { Started: true, Object.IsPendingDestroy: false })
                Run(entry.Behaviour, step);
        }

        if (hasInvalid)
            entries.RemoveAll(static e => e.IsInvalid);
    }
}
