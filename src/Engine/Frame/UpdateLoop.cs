namespace Engine;

/// <summary>Runs the frame steps of the enabled behaviours, in the order in which they were enabled. One that is
/// enabled during a step joins from the next step on.</summary>
internal sealed class UpdateLoop
{
    private readonly List<Entry>[] _running = [[], [], []];
    private readonly int[] _counts = new int[3];
    private readonly Queue<Entry> _starting = new();

    /// <summary>A behaviour from when it was enabled to when it was disabled.</summary>
    private readonly record struct Entry(Behaviour Behaviour, int Stay)
    {
        public bool HasLeft => Behaviour.StayId != Stay;
    }

    public void Enter(Behaviour behaviour)
    {
        var entry = new Entry(behaviour, ++behaviour.StayId);
        _running[(int)behaviour.Order].Add(entry);
        if (!behaviour.Started)
            _starting.Enqueue(entry);
    }

    /// <summary>Runs the start steps that are due. Returns false if there were none.</summary>
    public bool Start()
    {
        var any = false;
        while (_starting.TryDequeue(out var entry))
        {
            if (entry.HasLeft || entry.Behaviour.Object.IsPendingDestroy)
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
        var hasLeavers = false;
        for (var i = 0; i < count; i++)
        {
            var entry = entries[i];
            if (entry.HasLeft)
                hasLeavers = true;
            else if (entry.Behaviour is { Started: true, Object.IsPendingDestroy: false })
                Run(entry.Behaviour, step);
        }

        if (hasLeavers)
            entries.RemoveAll(static e => e.HasLeft);
    }
}
