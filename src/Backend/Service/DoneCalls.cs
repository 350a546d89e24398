namespace Backend;

/// Which changes were made already, for devices that repeat a call whose answer was lost.
internal sealed class DoneCalls
{
    /// Rows are taken away in groups: that costs less than one by one.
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

    public bool Has(string journal, long number) =>
        _store.Value("SELECT 1 FROM done WHERE journal = $1 AND number = $2", journal, number) is not null;

    /// <param name="first">All before this one were answered: nobody will ask for them again.</param>
    public void Add(string journal, long number, long first)
    {
        _store.Run("INSERT INTO done VALUES ($1, $2)", journal, number);
        if (number % Group == 0)
            _store.Run("DELETE FROM done WHERE journal = $1 AND number < $2", journal, first);
    }
}
