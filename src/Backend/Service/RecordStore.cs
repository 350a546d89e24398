/*
 * Stores events that devices record in an SQL table and gives each device its own back in pages.
 * The constructor creates the table and its index, then registers the cleanup and the two calls
 * that lead to Add and Read. The ascending row number sets the order, marks where a page begins
 * and limits what is kept.
 */
namespace Backend;

/// <summary>The table of the events that devices have recorded. Only the newest are kept.</summary>
internal sealed class RecordStore
{
    public const string AddCallName = "records/add";

    private const int MaxRecords = 20_000;

    /// <summary>How many characters a record may have, since adding one needs no account.</summary>
    private const int MaxLength = 32_000;

    /// <summary>How many characters a page of records has.</summary>
    private const int PageLength = 64 << 10;
    private const int MaxRead = 500;

    private readonly CloudStore _store;

    public RecordStore(CloudCore cloud)
    {
        _store = cloud.Store;
        _store.Execute("""
            CREATE TABLE IF NOT EXISTS records (
                number INTEGER PRIMARY KEY AUTOINCREMENT, time INTEGER NOT NULL, instance TEXT NOT NULL,
                session INTEGER NOT NULL, "user" TEXT, name TEXT NOT NULL, parameters TEXT NOT NULL,
                properties TEXT NOT NULL
            )
            """);
        // For finding a device's records without reading all others.
        _store.Execute("CREATE INDEX IF NOT EXISTS records_by_instance ON records (instance, number)");
        // The limit moves with the newest number of all devices: at 50,000 and a factor of 1, it
        // is 30,000.
        cloud.Cleanup.AddTable("records", "number", () => LastNumber - MaxRecords * cloud.Options.RetentionFactor);
        cloud.Calls.AddChange(AddCallName, (caller, call) => Add(caller.DeviceToken, call));
        cloud.Calls.Add("records/read", Read);
    }

    private long LastNumber => _store.QueryNumber("SELECT MAX(number) FROM records");

    public object? Add(string device, CallData record)
    {
        // The four texts count together: 32,000 characters pass, one more is refused before
        // anything is written.
        if (new[] { "user", "name", "parameters", "properties" }.Sum(name => record.GetText(name).Length) > MaxLength)
            throw new CloudException(CloudError.InvalidArgument, $"A record may have {MaxLength} characters.");
        // No columns are named, so the values must stay in the order of the table's definition.
        _store.Execute(
            "INSERT INTO records VALUES ($1, $2, $3, $4, $5, $6, $7, $8)",
            LastNumber + 1, record.GetNumber("time"), device, record.GetNumber("session"), record["user"] as string,
            record.GetText("name"), record.GetText("parameters"), record.GetText("properties"));
        return null;
    }

    /// <summary>Returns a page of the caller's records, the newest first.</summary>
    private object? Read(Caller caller, CallData call)
    {
        List<object?> records = [];
        var remainingLength = PageLength;
        // "before" is exclusive, so a caller continues with the last number it got; without it,
        // the newest come first. The count is clamped at 0, since SQLite takes a negative limit as
        // none.
        _store.ReadWhile(
            $"""
            SELECT time, "user", name, parameters, properties, number FROM records
            WHERE instance = $2 AND number < $3 ORDER BY number DESC LIMIT $1 + 0
            """,
            row =>
            {
                records.Add(CallData.CreateMap(
                    ("time", row.GetInt64(0)), ("user", row.GetValue(1) as string), ("name", row.GetString(2)),
                    ("parameters", row.GetString(3)), ("properties", row.GetString(4)), ("number", row.GetInt64(5))));
                // Subtracted after adding, so the record that crosses the limit is still returned:
                // with 30,000 characters each, 65,536 falls to 35,536, 5,536 and -24,464, which
                // ends the page after three.
                remainingLength -= row.GetString(2).Length + row.GetString(3).Length + row.GetString(4).Length;
                return remainingLength > 0;
            },
            Math.Clamp(call.GetNumber("count"), 0, MaxRead), caller.DeviceToken,
            call["before"] as long? ?? long.MaxValue);
        return records;
    }
}
