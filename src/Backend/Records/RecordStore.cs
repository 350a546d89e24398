using System.Text;

namespace Backend;

/// <summary>What all devices have recorded. The newest entries are kept.</summary>
internal sealed class RecordStore
{
    public const string Adding = "records/add";

    private const int Kept = 20_000;

    /// <summary>Characters of one entry. Whoever has no account may add some, too.</summary>
    private const int Longest = 32_000;

    /// <summary>Characters of all that are read at once. Even an empty one takes as long as some.</summary>
    private const int MostRead = 4_000_000;
    private const int OfRecord = 1000;

    private readonly CloudStore _store;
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
        cloud.AddSlow("records/read", (caller, call) => cloud.LargeReads is { } large
            ? large.AnswerAsync(caller, caller.Token, store => new MemoryStream(
                Encoding.UTF8.GetBytes(Tree.ToJson(Read(store, caller, call)).ToJson())))
            : Task.FromResult(Read(_store, caller, call)));
    }

    public object? Add(string device, CallData record)
    {
        if (new[] { "user", "name", "parameters", "properties" }.Sum(name => record.Text(name).Length) > Longest)
            throw new CloudException(CloudError.InvalidArgument, "That is too much for one record.");
        var number = _store.Number("SELECT MAX(number) FROM records") + 1;
        _store.Run(
            "INSERT INTO records VALUES ($1, $2, $3, $4, $5, $6, $7, $8)",
            number, record.Number("time"), device, record.Number("session"), record["user"] as string,
            record.Text("name"), record.Text("parameters"), record.Text("properties"));
        _store.Run("DELETE FROM records WHERE number <= $1", number - _kept);
        return null;
    }

    /// <summary>The newest first.</summary>
    private static object? Read(CloudStore store, Caller caller, CallData call)
    {
        List<object?> found = [];
        var room = MostRead;
        store.While(
            "SELECT time, \"user\", name, parameters, properties FROM records WHERE instance = $2 " +
            "ORDER BY number DESC LIMIT $1",
            row =>
            {
                found.Add(CallData.Of(
                    ("time", row.GetInt64(0)), ("user", row.GetValue(1) as string), ("name", row.GetString(2)),
                    ("parameters", row.GetString(3)), ("properties", row.GetString(4))));
                room -= OfRecord + row.GetString(2).Length + row.GetString(3).Length + row.GetString(4).Length;
                return room > 0;
            },
            call.Number("count"), caller.Token);
        return found;
    }
}
