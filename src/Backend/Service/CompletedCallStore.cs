namespace Backend;

/// <summary>The table of completed calls, by journal and number. A device repeats a call whose answer was lost; the
/// table keeps the cloud from carrying it out twice.</summary>
internal sealed class CompletedCallStore
{
    /// <summary>Old rows of a journal are deleted once in this number of its calls.</summary>
    private const int CleanupInterval = 32;

    /// <summary>How many rows are deleted at once. More than come meanwhile, so that a journal keeps few.</summary>
    private const int CleanupSize = 100;

    private static readonly TimeSpan MaxAge = TimeSpan.FromDays(1);

    private readonly CloudStore _store;
    private readonly TimeProvider _time;

    public CompletedCallStore(CloudStore store, TimeProvider time)
    {
        (_store, _time) = (store, time);
        store.Execute("""
            CREATE TABLE IF NOT EXISTS done (
                journal TEXT NOT NULL, number INTEGER NOT NULL, PRIMARY KEY (journal, number)
            ) WITHOUT ROWID
            """);
    }

    /// <summary>Records inside the commit that a saved call was carried out. Returns false if it had been before, as
    /// when the device repeats a call whose answer was lost.</summary>
    public bool TryAdd(Caller caller, CallData call) =>
        call.CallNumber == 0 || TryAdd(caller.JournalId, call.CallNumber, call.LowestUnanswered);

    public void Remove(string journal, long number) =>
        _store.Execute("DELETE FROM done WHERE journal = $1 AND number = $2", journal, number);

    /// <param name="lowestUnanswered">The lowest number without an answer. Lower ones are deleted after a day: a copy
    /// of the device's folder may still repeat them until then.</param>
    private bool TryAdd(string journal, long number, long lowestUnanswered)
    {
        if (number % CleanupInterval == 0)
        {
            _store.ExecuteDeferred(
                $"""
                DELETE FROM done WHERE journal = $1 AND number < $2 AND number <= COALESCE(
                    (SELECT number FROM done WHERE journal = $1 ORDER BY number LIMIT 1 OFFSET {CleanupSize}), $2)
                """,
                journal, Math.Min(lowestUnanswered, Call.LowestNumberAt(_time.GetUtcNow() - MaxAge)));
        }

        return _store.Execute("INSERT INTO done VALUES ($1, $2) ON CONFLICT DO NOTHING", journal, number) == 1;
    }
}
