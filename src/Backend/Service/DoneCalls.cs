namespace Backend;

/// <summary>Which changes were made already, for devices that repeat a call whose answer was lost.</summary>
internal sealed class DoneCalls
{
    /// <summary>Rows are taken away in groups: that costs less than one by one.</summary>
    private const int Group = 32;

    private static readonly TimeSpan Memory = TimeSpan.FromDays(1);

    private readonly CloudStore _store;
    private readonly TimeProvider _time;

    public DoneCalls(CloudStore store, TimeProvider time)
    {
        (_store, _time) = (store, time);
        store.Run("""
            CREATE TABLE IF NOT EXISTS done (
                journal TEXT NOT NULL, number INTEGER NOT NULL, PRIMARY KEY (journal, number)
            ) WITHOUT ROWID
            """);
    }

    /// <summary>The lowest number of what is asked from this moment on.</summary>
    public static long FirstAt(DateTimeOffset moment) => (moment - DateTimeOffset.UnixEpoch).Ticks * 100;

    /// <summary>False if it was made already.</summary>
    /// <param name="first">All before this one were answered: nobody will ask for them again, unless two copies of a
    /// device go on side by side, of which one may have been cut off for a while.</param>
    public bool Add(string journal, long number, long first)
    {
        if (number % Group == 0)
            _store.Run(
                "DELETE FROM done WHERE journal = $1 AND number < $2", journal,
                Math.Min(first, FirstAt(_time.GetUtcNow() - Memory)));
        return _store.Run("INSERT INTO done VALUES ($1, $2) ON CONFLICT DO NOTHING", journal, number) == 1;
    }

    public void Remove(string journal, long number) =>
        _store.Run("DELETE FROM done WHERE journal = $1 AND number = $2", journal, number);
}
