namespace Backend;

/// <summary>Which changes were made already, for devices that repeat a call whose answer was lost.</summary>
internal sealed class DoneCalls
{
    /// <summary>Rows are taken away in groups: that costs less than one by one.</summary>
    private const int Group = 32;

    private readonly CloudStore _store;

    public DoneCalls(CloudStore store)
    {
        _store = store;
        store.Run("""
            CREATE TABLE IF NOT EXISTS done (
                journal TEXT NOT NULL, number INTEGER NOT NULL, PRIMARY KEY (journal, number)
            ) WITHOUT ROWID
            """);
    }

    /// <summary>False if it was made already.</summary>
    /// <param name="first">All before this one were answered: nobody will ask for them again.</param>
    public bool Add(string journal, long number, long first)
    {
        if (number % Group == 0)
            _store.Run("DELETE FROM done WHERE journal = $1 AND number < $2", journal, first);
        return _store.Run("INSERT INTO done VALUES ($1, $2) ON CONFLICT DO NOTHING", journal, number) == 1;
    }

    public void Remove(string journal, long number) =>
        _store.Run("DELETE FROM done WHERE journal = $1 AND number = $2", journal, number);
}
