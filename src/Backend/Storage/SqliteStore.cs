using System.Buffers.Binary;
using System.Data.Common;
using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

/// <summary>The cloud's database in a SQLite file. Several processes can share it.</summary>
internal sealed class SqliteStore : CloudStore
{
    /// <summary>The suffixes that SQLite adds to the path for the files of a database. The main file, without a suffix,
    /// comes last.</summary>
    public static readonly string[] FileSuffixes = ["-shm", "-wal", ""];

    /// <summary>The letters "Ti", which distinguish the program's files from others.</summary>
    private const int FormatPrefix = 0x5469 << 16;

    /// <summary>The resolution of file times. Two writes within this time may leave the same one.</summary>
    private static readonly TimeSpan ClockResolution = TimeSpan.FromMilliseconds(100);

    /// <summary>How long <see cref="Version"/> may return an old number if the log's time hasn't changed.</summary>
    private static readonly TimeSpan MaxVersionAge =
        OperatingSystem.IsWindows() ? TimeSpan.Zero : TimeSpan.FromSeconds(1);

    private readonly SqliteConnection _connection;
    private readonly Dictionary<string, SqliteCommand> _commands = [];
    private readonly string _logPath;
    private readonly CancellationTokenSource _end = new();
    private readonly ReaderWriterLockSlim _backgroundLock = new();
    private DiskFlusher _flusher;

    /// <summary>Null unless this is a server.</summary>
    private LogCopier? _logCopier;
    private DateTime _logTime;
    private DateTime _versionReadAt;
    private long _version;

    /// <param name="isDamaged">Whether to read what is left of a damaged file.</param>
    public SqliteStore(string path, bool isDamaged = false)
    {
        var timeoutSeconds = isDamaged ? 2 : 30;
        var file = new FileInfo(path);
        _logPath = file.FullName + "-wal";
        _flusher = new DiskFlusher(FlushLog, TimeSpan.FromSeconds(1));
        file.Directory?.Create();
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder
        {
            DataSource = file.FullName, DefaultTimeout = timeoutSeconds, Pooling = false,
        }.ToString());
        try
        {
            // A file from a backup may be read-only, so set its rights before opening it.
            RestrictAccess(file.FullName);
            _connection.Open();
            RestrictAccess(file.FullName);
            Execute($"PRAGMA busy_timeout = {timeoutSeconds * 1000}");
            // To undo a large change, SQLite would need a temporary file, for which a container may have no place.
            Execute("PRAGMA temp_store = MEMORY");
            if (!isDamaged)
                CheckFormat();
            if (isDamaged)
                Execute("PRAGMA writable_schema = ON");
            // With a write-ahead log, readers never wait, and a crash leaves only whole transactions. The log is
            // flushed to the disk on another thread, since other calls would wait for it at every write.
            Execute("PRAGMA journal_mode = WAL");
            Execute("PRAGMA synchronous = NORMAL");
            QueryNumber("SELECT count(*) FROM sqlite_master");
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>Whether a file with this SQLite application id was written by an earlier version of the
    /// program.</summary>
    public static bool IsOutdated(int applicationId) => applicationId - FormatPrefix is > 0 and < FormatVersion;

    public static bool IsDamage(SqliteException error) =>
        error.SqliteErrorCode is raw.SQLITE_NOTADB or raw.SQLITE_CORRUPT ||
        error.SqliteExtendedErrorCode == raw.SQLITE_IOERR_READ;

    /// <summary>Runs work on another thread with a connection of its own. Dispose waits for it.</summary>
    public Task<T> RunAsync<T>(Func<SqliteStore, T> work) => Task.Run(() =>
    {
        _backgroundLock.EnterReadLock();
        try
        {
            _end.Token.ThrowIfCancellationRequested();
            using SqliteStore connection = new(_connection.DataSource);
            return work(connection);
        }
        finally
        {
            _backgroundLock.ExitReadLock();
        }
    }, _end.Token);

    /// <summary>Prepares the file for a server: this thread only waits for the disk if the log has grown large. After a
    /// write, <see cref="FlushAsync"/> does.</summary>
    public void UseServerMode()
    {
        _flusher = new DiskFlusher(FlushLog, TimeSpan.Zero);
        _logCopier = new LogCopier(this, _connection.Handle!, _logPath);
    }

    /// <summary>On a server, completes after the next flush. On a learner's computer it completes at once, since a
    /// flush may take a second.</summary>
    public override Task<bool> FlushAsync() => _logCopier is null ? base.FlushAsync() : _flusher.WaitAsync();

    /// <summary>Whether the file has all its tables and passes SQLite's own check.</summary>
    public bool IsIntact => Read(() =>
    {
        // A new file has no hash yet.
        var schemaHash = QueryNumber("PRAGMA user_version");
        return schemaHash == 0 || schemaHash == SchemaHash;
    }) && QueryText("PRAGMA quick_check(1)") == "ok";

    /// <summary>Whether the file has no tables: it is new, or was overwritten.</summary>
    public bool IsEmpty => QueryNumber("SELECT count(*) FROM sqlite_master") == 0;

    /// <summary>A hash of all table definitions, since SQLite's own check doesn't notice changed names. Its last bit is
    /// always set, since 0 stands for a new file.</summary>
    private long SchemaHash =>
        BinaryPrimitives.ReadInt32LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(QueryText("""
        SELECT group_concat(concat_ws(' ', type, name, tbl_name, sql), ';' ORDER BY name) FROM sqlite_master
        """) ?? ""))) | 1;

    /// <summary>Stores the file's format and the hash of its tables, against which they are checked later.</summary>
    public override void SaveSchemaHash()
    {
        if (QueryNumber("PRAGMA application_id") != FormatPrefix + FormatVersion)
            Execute($"PRAGMA application_id = {FormatPrefix + FormatVersion}");
        var schemaHash = SchemaHash;
        if (QueryNumber("PRAGMA user_version") != schemaHash)
            Execute($"PRAGMA user_version = {schemaHash}");
    }

    /// <summary>The number of commits by other connections. It is polled many times a second, so the file is only read
    /// if the log's time has changed, or after a second, since some systems update that time late.</summary>
    public override long Version
    {
        get
        {
            var (now, logTime) = (DateTime.UtcNow, File.GetLastWriteTimeUtc(_logPath));
            if (logTime != _logTime || now - logTime < ClockResolution
                || (now - _versionReadAt).Duration() > MaxVersionAge)
            {
                (_version, _logTime, _versionReadAt) = (QueryNumber("PRAGMA data_version"), logTime, now);
            }

            return _version;
        }
    }

    protected override void BeginWrite() => Execute("BEGIN IMMEDIATE");

    protected override void BeginRead() => Execute("BEGIN");

    public override int Execute(string sql, params ReadOnlySpan<object?> values) =>
        Prepare(sql, values).ExecuteNonQuery();

    public override bool IsLockTimeout(DbException error) =>
        error is SqliteException { SqliteErrorCode: raw.SQLITE_BUSY or raw.SQLITE_LOCKED };

    public override bool IsTemporary(DbException error) => error is SqliteException
    {
        SqliteErrorCode: raw.SQLITE_FULL or raw.SQLITE_READONLY or raw.SQLITE_IOERR or raw.SQLITE_CANTOPEN
            or raw.SQLITE_CORRUPT,
    };

    /// <summary>Removes deleted data from the free pages of the file. Logs a warning if another process uses
    /// it.</summary>
    public void Vacuum()
    {
        try
        {
            Execute("PRAGMA busy_timeout = 1000");
            Execute("VACUUM");
        }
        catch (SqliteException error)
        {
            Log.Warning("[Cloud] Deleted data may still be in the file: " + error.Message);
        }
    }

    /// <summary>Interrupts a statement that runs on another thread.</summary>
    public void Interrupt() => raw.sqlite3_interrupt(_connection.Handle);

    public override void Dispose()
    {
        _end.Cancel();
        _backgroundLock.EnterWriteLock();
        _backgroundLock.ExitWriteLock();
        _flusher.Dispose();
        foreach (var command in _commands.Values)
            command.Dispose();
        _connection.Dispose();
    }

    protected override void OnCommitted()
    {
        _flusher.Schedule();
        _logCopier?.OnCommitted();
    }

    protected override DbDataReader ExecuteReader(string sql, ReadOnlySpan<object?> values) =>
        Prepare(sql, values).ExecuteReader();

    protected override void RollBack()
    {
        if (raw.sqlite3_get_autocommit(_connection.Handle) == 0)
            Execute("ROLLBACK");
    }

    /// <summary>Returns a command with parameters. Each statement is compiled only once.</summary>
    private SqliteCommand Prepare(string sql, ReadOnlySpan<object?> values)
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

    private bool FlushLog()
    {
        try
        {
            using var file = DiskFlusher.Open(_logPath);
            RandomAccess.FlushToDisk(file);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Cloud] The last changes aren't safe on the disk: {error.Message}");
            return false;
        }
    }

    /// <exception cref="CloudException">A newer version of the program has written the file.</exception>
    private void CheckFormat()
    {
        if (QueryNumber("PRAGMA application_id") - FormatPrefix is > FormatVersion and < 1 << 16)
        {
            throw new CloudException(
                CloudError.Unknown,
                "Everything here was last kept by a newer version. Please install that again: nothing is lost.");
        }
    }

    /// <summary>Allows only the current user to read the database's files. SQLite gives new files beside it the same
    /// rights.</summary>
    private static void RestrictAccess(string path)
    {
        if (OperatingSystem.IsWindows())
            return;
        foreach (var part in FileSuffixes)
        {
            if (File.Exists(path + part))
                File.SetUnixFileMode(path + part, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }
    }
}
