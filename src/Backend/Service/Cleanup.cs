namespace Backend;

/// <summary>Deletes rows that are no longer needed, such as expired codes. It does so in small steps between the calls,
/// so that no call has to wait for it.</summary>
internal sealed class Cleanup(CloudStore store, TimeProvider time)
{
    /// <summary>How many rows a step deletes, and a few more with the same time.</summary>
    private const int BatchSize = 200;

    private static readonly TimeSpan Interval = TimeSpan.FromMinutes(1);

    private readonly List<Func<bool>> _tasks = [];

    /// <summary>The tasks that aren't complete yet in this round.</summary>
    private readonly Queue<Func<bool>> _round = [];
    private DateTimeOffset _roundStart;

    /// <summary>Adds a task, which runs each minute.</summary>
    /// <param name="step">Does a part of the work that takes a few milliseconds. Returns whether there is more; then it
    /// is called again soon.</param>
    public void Add(Func<bool> step) => _tasks.Add(step);

    /// <summary>Adds a table from which old rows are deleted.</summary>
    /// <param name="column">A column with an index. Rows with a value up to the limit are deleted.</param>
    public void AddTable(string table, string column, Func<long> limit) => Add(() =>
    {
        // Read first: a write would wait for those of other processes.
        var old = store.Query(
            $"SELECT {column} FROM {table} WHERE {column} <= $1 ORDER BY {column} LIMIT {BatchSize}",
            static row => row.GetInt64(0), limit());
        // By a range, since PostgreSQL would search the whole table for a list of keys.
        if (old.Count > 0)
            store.Write(() => store.Execute($"DELETE FROM {table} WHERE {column} <= $1", old[^1]));
        return old.Count == BatchSize;
    });

    /// <summary>Runs the next step, if it is time for one.</summary>
    public void RunStep()
    {
        if (_round.Count == 0)
        {
            var now = time.GetUtcNow();
            // The absolute value, in case the clock was set back.
            if ((now - _roundStart).Duration() < Interval)
                return;
            _roundStart = now;
            _tasks.ForEach(_round.Enqueue);
        }

        // If it fails, it waits for the next round.
        var step = _round.Dequeue();
        if (step())
            _round.Enqueue(step);
    }
}
