using System.Data.Common;
using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>Saves a device's unanswered calls, so that they survive a restart. The same file contains the cache of the
/// user's nodes.</summary>
internal sealed class Journal : IDisposable
{
    private const string FileName = "calls.db";

    /// <summary>The largest random step between two numbers: a second in nanoseconds.</summary>
    private const long MaxStep = 1_000_000_000;

    private readonly string _path;
    private readonly SqliteStore _file;

    /// <summary>The numbers of answered calls that must still be deleted from the file. After an error, as on a full
    /// disk, they wait for the next answer.</summary>
    private readonly List<long> _answered = [];

    /// <summary>The highest number of a call so far, saved or not.</summary>
    private long _lastNumber;

    public Journal(string folder, bool cachesNodes)
    {
        _path = Path.Combine(folder, FileName);
        _file = Open(_path);
        (SecretId, ChangeArchive, NodeCache) = _file.Write(() =>
        {
            CreateCallTable(_file);
            _file.Execute("CREATE TABLE IF NOT EXISTS journal (secret TEXT NOT NULL)");
            _file.Execute("INSERT INTO journal SELECT $1 WHERE NOT EXISTS (SELECT 1 FROM journal)", Secrets.Create());
            var made =
                (_file.QueryText("SELECT secret FROM journal") ?? "", new ChangeArchive(_file), new NodeCache(_file));
            _file.SaveSchemaHash();
            return made;
        });
        _lastNumber = _file.QueryNumber("SELECT seq FROM sqlite_sequence WHERE name = 'calls'");
        if (cachesNodes)
            return;
        NodeCache.Clear();
        NodeCache = null;
    }

    /// <summary>The secret id of this journal. For each journal, the cloud remembers the numbers of completed
    /// calls.</summary>
    public string SecretId { get; }

    public ChangeArchive ChangeArchive { get; }

    public NodeCache? NodeCache { get; }

    public IEnumerable<Call> Read() => _file.Query(
        "SELECT number, name, coalesce(data, '') FROM calls ORDER BY number", ReadCall).OfType<Call>();

    /// <summary>Gives calls their numbers and saves them: all or none.</summary>
    public void Add(List<Call> calls)
    {
        // Before saving: if that fails, the calls may still be sent, and the cloud must recognise them when they are
        // repeated.
        calls.ForEach(call => call.Number = NextNumber());
        _file.Write(() =>
        {
            calls.ForEach(Insert);
            return true;
        });
    }

    public void Remove(Call call)
    {
        _answered.Add(call.Number);
        try
        {
            foreach (var number in _answered)
                _file.Execute("DELETE FROM calls WHERE number = $1", number);
            _answered.Clear();
        }
        catch (SqliteException error)
        {
            Log.Warning("[Cloud] An answered call couldn't be deleted from the journal: " + error.Message);
        }
    }

    /// <summary>Deletes the copies of the user's nodes, also those in damaged files that were moved aside.</summary>
    public void DeleteNodes()
    {
        NodeCache?.Clear();
        DamagedFiles.DeleteAll(_path);
    }

    public void Dispose()
    {
        // After a sign-out, also remove the deleted progress from the free pages of the file.
        if (NodeCache is { IsEmpty: true })
            _file.Vacuum();
        _file.Dispose();
    }

    /// <summary>Returns a number for a call. No number may be used twice, even after this file was restored or copied,
    /// so it consists of the time and a random step.</summary>
    private long NextNumber()
    {
        var lowest = Math.Max(_lastNumber, Call.LowestNumberAt(DateTimeOffset.UtcNow));
        _lastNumber = lowest + Random.Shared.NextInt64(1, MaxStep);
        return _lastNumber;
    }

    private void Insert(Call call) => _file.Execute(
        "INSERT INTO calls (number, name, data) VALUES ($1, $2, $3)", call.Number, call.Name,
        TreeWriter.ToText(call.Data));

    private static void CreateCallTable(SqliteStore file) => file.Execute("""
        CREATE TABLE IF NOT EXISTS calls (number INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL, data TEXT)
        """);

    /// <summary>Reads a saved call. Returns null if it is damaged.</summary>
    private static Call? ReadCall(DbDataReader row)
    {
        try
        {
            return new(row.GetString(1), Tree.FromJson(JsonNode.Parse(row.GetString(2))), OfflineRule.Persist)
            {
                Number = row.GetInt64(0), IsOfEarlierRun = true,
            };
        }
        catch (FormatException error)
        {
            Log.Error($"[Cloud] A saved call can't be read, and is lost: {error.Message}");
            return null;
        }
    }

    /// <summary>Opens the file. If it is damaged, saves the calls in it to a new one; the nodes are on the
    /// server.</summary>
    private static SqliteStore Open(string path)
    {
        SqliteStore? file = null;
        try
        {
            file = new(path);
            if (file.IsIntact)
                return file;
        }
        catch (SqliteException error) when (SqliteStore.IsDamage(error))
        {
            // The file can't be read at all.
        }

        // Windows doesn't move an open file.
        file?.Dispose();
        var damagedPath = DamagedFiles.MoveAside(path);
        SqliteStore repaired = new(path);
        CreateCallTable(repaired);
        // Creates the table "shelf".
        _ = new ChangeArchive(repaired);
        using var damaged = DamagedFiles.TryOpen(damagedPath);
        // With & instead of &&, the second table is copied even if rows of the first may be missing.
        var isComplete = repaired.Write(
            () => DamagedFiles.CopyRows(damaged, repaired, "calls")
                & DamagedFiles.CopyRows(damaged, repaired, "shelf"));
        Log.Error($"[Cloud] \"{path}\" was damaged and is now \"{damagedPath}\". " + (isComplete
            ? "All calls that waited for the network were saved."
            : "Some calls that waited for the network may be lost."));
        return repaired;
    }
}
