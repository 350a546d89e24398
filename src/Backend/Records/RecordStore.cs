/*
 * Stores the events that devices send in one SQL table and hands them back page by page. The
 * constructor creates the table and its index, then registers one call that adds an entry and one
 * that reads. Both use the caller's token as the instance, so a device reads only entries added
 * under its own token. Numbers rise with each entry and serve as order, page cursor and age for
 * trimming.
 */
namespace Backend;

/// <summary>What all devices have recorded. The newest entries are kept.</summary>
internal sealed class RecordStore
{
    public const string Adding = "records/add";

    private const int Kept = 20_000;

    /// <summary>Characters of one entry. Whoever has no account may add some, too.</summary>
    private const int Longest = 32_000;

    /// <summary>Characters and entries of a page.</summary>
    private const int PageLength = 64 << 10;
    private const int MaxRead = 500;

    private readonly CloudStore _store;
    /// <summary>
    /// Counts entries of all devices together, not of each one.
    /// </summary>
    private readonly int _kept;

    public RecordStore(CloudCore cloud)
    {
        (_store, _kept) = (cloud.Store, Kept * cloud.Options.Room);
        _store.Run("""
            CREATE TABLE IF NOT EXISTS records (
                number INTEGER PRIMARY KEY AUTOINCREMENT, time INTEGER NOT NULL, instance TEXT NOT NULL,
                session INTEGER NOT NULL, "user" TEXT, name TEXT NOT NULL, parameters TEXT NOT NULL,
                properties TEXT NOT NULL
            )
            """);
        // Whoever asks for their own must not have all others looked through.
        _store.Run("CREATE INDEX IF NOT EXISTS records_by_instance ON records (instance, number)");
        cloud.AddChange(Adding, (caller, call) => Add(caller.Token, call));
        cloud.Add("records/read", Read);
    }

    public object? Add(string device, CallData record)
    {
        if (new[] { "user", "name", "parameters", "properties" }.Sum(name => record.Text(name).Length) > Longest)
            throw new CloudException(CloudError.InvalidArgument, "That is too much for one record.");
        var number = _store.Number("SELECT MAX(number) FROM records") + 1;
        // The time is the device's own, so reading sorts by number instead.
        _store.Run(
            "INSERT INTO records VALUES ($1, $2, $3, $4, $5, $6, $7, $8)",
            number, record.Number("time"), device, record.Number("session"), record["user"] as string,
            record.Text("name"), record.Text("parameters"), record.Text("properties"));
        // With 20,000 kept, adding number 20,001 deletes number 1. The newest row stays, so MAX +
        // 1 never gives a number twice.
        _store.Run("DELETE FROM records WHERE number <= $1", number - _kept);
        return null;
    }

    /// <summary>The newest first, a page of them.</summary>
    private object? Read(Caller caller, CallData call)
    {
        List<object?> found = [];
        var room = PageLength;
        _store.While(
            $"""
            SELECT time, "user", name, parameters, properties, number FROM records
            WHERE instance = $2 AND number < $3 ORDER BY number DESC LIMIT $1
            """,
            row =>
            {
                found.Add(CallData.Of(
                    ("time", row.GetInt64(0)), ("user", row.GetValue(1) as string), ("name", row.GetString(2)),
                    ("parameters", row.GetString(3)), ("properties", row.GetString(4)), ("number", row.GetInt64(5))));
                room -= row.GetString(2).Length + row.GetString(3).Length + row.GetString(4).Length;
                // Checked after the row was added, so an entry that exceeds the room still goes
                // out, and a page is empty only if no row matched.
                return room > 0;
            },
            Math.Min(call.Number("count"), MaxRead), caller.Token, call["before"] ?? long.MaxValue);
        return found;
    }
}
