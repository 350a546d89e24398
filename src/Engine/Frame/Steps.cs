/*
 * Keeps enabled behaviours in three lists, one per order, and runs frame steps on them. Enter adds
 * an entry and queues a behaviour that hasn't started; Start must drain that queue before Run
 * gives the behaviour any step. Disabled entries stay in the lists until a pass sweeps them out.
 */
namespace Engine;

/// The behaviours that live with the frames, in order of enabling. What is enabled during a pass waits for the next.
internal sealed class Steps
{
    private readonly List<Entry>[] _running = [[], [], []];
    private readonly Queue<Entry> _starting = new();

    private readonly record struct Entry(Behaviour Behaviour, int Stay)
    {
        /// <summary>
        /// After two calls of Enter, Stay is 2, so the entry holding 1 has left and only the newer
        /// one runs.
        /// </summary>
        public bool Left => Behaviour.Stay != Stay;
    }

    public void Enter(Behaviour behaviour)
    {
        var entry = new Entry(behaviour, ++behaviour.Stay);
        _running[(int)behaviour.Order].Add(entry);
        if (!behaviour.Started)
            _starting.Enqueue(entry);
    }

    public void Start()
    {
        while (_starting.TryDequeue(out var entry))
        {
            if (entry.Left || entry.Behaviour.Object.Doomed)
                continue;
            // Set before the step, so a start that throws isn't repeated.
            entry.Behaviour.Started = true;
            Run(entry.Behaviour, static b => b.StartStep());
        }
    }

    public void Run(Action<Behaviour> step)
    {
        foreach (var list in _running)
        {
            // Entries that a step appends to this list lie beyond the count.
            var count = list.Count;
            var left = false;
            for (var i = 0; i < count; i++)
            {
                var entry = list[i];
                if (entry.Left)
                    left = true;
                else if (entry.Behaviour.Started && !entry.Behaviour.Object.Doomed)
                    Run(entry.Behaviour, step);
            }

            // Removed only after the loop, whose indexes would shift otherwise.
            if (left)
                list.RemoveAll(static e => e.Left);
        }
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
}
