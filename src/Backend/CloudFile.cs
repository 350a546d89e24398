using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

/// The shared SQLite file as one thread sees it. Values are always parameters: $1, $2 and so on. Statements are
/// compiled once.
internal sealed class CloudFile : IDisposable
{
    private readonly SqliteConnection _connection;
    private readonly Dictionary<string, SqliteCommand> _commands = [];
    private bool _isInTransaction;

    public CloudFile(string path)
    {
        var file = new FileInfo(path);
        file.Directory?.Create();
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder
        {
            DataSource = file.FullName, DefaultTimeout = 30, Pooling = false,
        }.ToString());
        try
        {
            _connection.Open();
            Run("PRAGMA busy_timeout = 30000");
            // With a write-ahead log readers never wait, and a process that dies leaves whole transactions only.
            Run("PRAGMA journal_mode = WAL");
            Run("PRAGMA synchronous = NORMAL");
            Number("SELECT count(*) FROM sqlite_master");
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// A damaged file is put aside, and a new one begun: otherwise the application would never start again.
    public static CloudFile Open(string path)
    {
        try
        {
            return new(path);
        }
        catch (SqliteException error) when (error.SqliteErrorCode is raw.SQLITE_NOTADB or raw.SQLITE_CORRUPT)
        {
            var aside = $"{path}.damaged-{Guid.NewGuid():N}";
            Log.Error($"[Cloud] \"{path}\" can't be read and is now \"{aside}\": {error.Message}");
            foreach (var part in new[] { "", "-wal", "-shm" })
                if (File.Exists(path + part))
                    File.Move(path + part, aside + part);
            return new(path);
        }
    }

    /// Another number after each commit of another connection.
    public long Version => Number("PRAGMA data_version");

    public int Run(string sql, params ReadOnlySpan<object?> values) => Command(sql, values).ExecuteNonQuery();

    /// The first value of the first row; none if there is no row.
    public object? Value(string sql, params ReadOnlySpan<object?> values) =>
        Command(sql, values).ExecuteScalar() is { } value and not DBNull ? value : null;

    public string? Text(string sql, params ReadOnlySpan<object?> values) => Value(sql, values) as string;

    public long Number(string sql, params ReadOnlySpan<object?> values) =>
        Value(sql, values) is long number ? number : 0;

    public List<T> Rows<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        List<T> rows = [];
        using var reader = Command(sql, values).ExecuteReader();
        while (reader.Read())
            rows.Add(read(reader));
        return rows;
    }

    /// All or nothing, and nobody else writes in between.
    public T Write<T>(Func<T> change) => Transaction("BEGIN IMMEDIATE", change);

    /// Everything that is read inside is of the same moment.
    public T Read<T>(Func<T> look) => Transaction("BEGIN", look);

    public void Dispose()
    {
        foreach (var command in _commands.Values)
            command.Dispose();
        _connection.Dispose();
    }

    private T Transaction<T>(string begin, Func<T> body)
    {
        if (_isInTransaction)
            return body();
        Run(begin);
        _isInTransaction = true;
        try
        {
            var result = body();
            Run("COMMIT");
            return result;
        }
        finally
        {
            _isInTransaction = false;
            // After some errors SQLite has rolled back by itself.
            if (raw.sqlite3_get_autocommit(_connection.Handle) == 0)
                Run("ROLLBACK");
        }
    }

    private SqliteCommand Command(string sql, ReadOnlySpan<object?> values)
    {
        if (!_commands.TryGetValue(sql, out var command))
        {
            _commands[sql] = command = _connection.CreateCommand();
            command.CommandText = sql;
            for (var i = 1; i <= values.Length; i++)
                command.Parameters.Add(new SqliteParameter { ParameterName = $"${i}" });
        }

        for (var i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }
}
