using System.Data;
using System.Data.Common;
using System.Text.RegularExpressions;
using Npgsql;

namespace CloudServer;

/// <summary>The cloud's database in PostgreSQL. Several servers can share it; each notifies the others after it has
/// written.</summary>
internal sealed partial class PostgresStore : CloudStore
{
    private const string Channel = "cloud";

    private static readonly TimeSpan CloseTimeout = TimeSpan.FromSeconds(5);

    private readonly NpgsqlDataSource _source;
    private readonly NpgsqlConnection _connection;
    private readonly NpgsqlConnection _listener;
    private readonly NpgsqlConnection _flushConnection;
    private readonly DiskFlusher _flusher;
    private readonly NpgsqlBatch _batch;

    private readonly Dictionary<string, string> _translated = [];

    /// <summary>The statements that are sent together with the next one.</summary>
    private readonly List<NpgsqlBatchCommand> _deferred = [];
    private readonly CancellationTokenSource _end = new();
    private Task _listening = Task.CompletedTask;
    // Not 0, which stands for a version that was never read.
    private long _version = 1;

    /// <param name="onChanged">Called from any thread when another server has written, or the database is lost. May be
    /// null.</param>
    public PostgresStore(string connection, Action? onChanged = null)
    {
        NpgsqlConnectionStringBuilder options = new(connection)
        {
            // Longer than waiting for the lock of a transaction, which ends with an error of its own.
            Pooling = false, MaxAutoPrepare = 200, CommandTimeout = 60,
        };
        NpgsqlDataSourceBuilder builder = new(options.ToString());
        // Only basic types are stored here, so the list of the database's types needn't be loaded.
        builder.ConfigureTypeLoading(static types => types.EnableTypeLoading(false));
        _source = builder.Build();
        (_connection, _listener) = (_source.CreateConnection(), _source.CreateConnection());
        _flushConnection = _source.CreateConnection();
        _flusher = new DiskFlusher(FlushLog, TimeSpan.Zero);
        _batch = _connection.CreateBatch();
        try
        {
            _connection.Open();
            _flushConnection.Open();
            // If a commit waited for the disk, all calls behind it would. The other connection flushes the commits.
            Execute("SET synchronous_commit = off");
            // A server that vanishes inside a transaction must not block the others forever.
            Execute("SET idle_in_transaction_session_timeout = '30s'");
            Execute("SET lock_timeout = '30s'");
            // PostgreSQL keeps the plan of a prepared statement, which may date from when the table was empty. Without
            // these kinds of scans, every plan uses an index.
            Execute("SET enable_seqscan = off");
            Execute("SET enable_bitmapscan = off");
            Execute("SET jit = off");
            if (Write(ReadFormat) != FormatVersion)
            {
                throw new CloudException(
                    CloudError.Unknown, "Another version has written it. Please install that again: nothing is lost.");
            }

            if (onChanged is null)
                return;
            Listen(onChanged);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public override long Version => Interlocked.Read(ref _version);

    public override bool IsLost => _connection.State != ConnectionState.Open
        || _listener.State != ConnectionState.Open || _flushConnection.State != ConnectionState.Open;

    public override int Execute(string sql, params ReadOnlySpan<object?> values)
    {
        var command = CreateCommand(sql, values);
        Send(command).Dispose();
        return command.RecordsAffected;
    }

    public override void ExecuteDeferred(string sql, params ReadOnlySpan<object?> values)
    {
        if (IsInTransaction)
            _deferred.Add(CreateCommand(sql, values));
        else
            Execute(sql, values);
    }

    public override Task<bool> FlushAsync() => _flusher.WaitAsync();

    public override bool IsLockTimeout(DbException error) =>
        error is PostgresException { SqlState: PostgresErrorCodes.LockNotAvailable };

    /// <summary>Whether an error may be temporary. That includes timeouts, cancelled statements, serialization errors,
    /// and a standby server that is still read-only.</summary>
    public override bool IsTemporary(DbException error) => error is NpgsqlException { InnerException: TimeoutException }
        or PostgresException
    {
        // By their classes: 53 for lack of resources, 57 and 58 for operators and the system, 40 for rollbacks.
        SqlState: ['5', '3' or '7' or '8', ..] or ['4', '0', ..] or PostgresErrorCodes.ReadOnlySqlTransaction
            or PostgresErrorCodes.DataCorrupted or PostgresErrorCodes.IndexCorrupted,
    };

    public override void Dispose()
    {
        _end.Cancel();
        _flusher.Dispose();
        _flushConnection.Dispose();
        _batch.Dispose();
        _connection.Dispose();
        // Disposing the connection while it still waits for notifications would fail.
        _listening.Wait(CloseTimeout);
        _listener.Dispose();
        _source.Dispose();
    }

    protected override void OnCommitted() => _flusher.Schedule();

    /// <summary>Takes a lock for all writers, as SQLite has for its file, so that commits have one order.</summary>
    protected override void BeginWrite()
    {
        // With another default of the database, a write that has waited for the lock wouldn't see earlier ones.
        ExecuteDeferred("BEGIN ISOLATION LEVEL READ COMMITTED");
        // A block, since a SELECT would have a result, which deferred statements can't have.
        // The number only has to be the same on all servers.
        ExecuteDeferred("DO 'BEGIN PERFORM pg_advisory_xact_lock(5021); END'");
    }

    protected override void BeginRead() => ExecuteDeferred("BEGIN ISOLATION LEVEL REPEATABLE READ READ ONLY");

    protected override void CommitWrite()
    {
        ExecuteDeferred("NOTIFY " + Channel);
        base.CommitWrite();
    }

    protected override DbDataReader ExecuteReader(string sql, ReadOnlySpan<object?> values) =>
        Send(CreateCommand(sql, values));

    protected override void SendDeferred()
    {
        if (_deferred.Count == 0)
            return;
        var last = _deferred[^1];
        _deferred.RemoveAt(_deferred.Count - 1);
        Send(last).Dispose();
    }

    protected override void RollBackToSavepoint()
    {
        var begin = _deferred.FindLastIndex(static command => command.CommandText == BeginSavepoint);
        if (begin >= 0)
        {
            // The database hasn't got the savepoint yet.
            _deferred.RemoveRange(begin, _deferred.Count - begin);
            return;
        }

        _deferred.Clear();
        base.RollBackToSavepoint();
    }

    protected override void RollBack()
    {
        // If the beginning is still deferred, the database would log a warning for each refused call.
        var hasBegun = !_deferred.Exists(
            static command => command.CommandText.StartsWith("BEGIN", StringComparison.Ordinal));
        _deferred.Clear();
        if (hasBegun && _connection.State == ConnectionState.Open)
            Execute("ROLLBACK");
    }

    /// <summary>Returns the version of the database's format, which a new database gets here.</summary>
    private long ReadFormat()
    {
        Execute("CREATE TABLE IF NOT EXISTS format (version INTEGER NOT NULL)");
        Execute("INSERT INTO format SELECT $1 WHERE NOT EXISTS (SELECT 1 FROM format)", FormatVersion);
        return QueryNumber("SELECT version FROM format");
    }

    /// <summary>Sends the deferred statements and another one, whose result is returned.</summary>
    private NpgsqlDataReader Send(NpgsqlBatchCommand command)
    {
        _batch.BatchCommands.Clear();
        foreach (var earlier in _deferred)
            _batch.BatchCommands.Add(earlier);
        _batch.BatchCommands.Add(command);
        _deferred.Clear();
        return _batch.ExecuteReader();
    }

    private NpgsqlBatchCommand CreateCommand(string sql, ReadOnlySpan<object?> values)
    {
        if (!_translated.TryGetValue(sql, out var translated))
            _translated[sql] = translated = Translate(sql);
        NpgsqlBatchCommand command = new(translated);
        foreach (var value in values)
        {
            // PostgreSQL refuses this character, which a stranger can put into any text.
            command.Parameters.Add(
                new() { Value = value is string text ? text.Replace('\0', '\uFFFD') : value ?? DBNull.Value });
        }

        return command;
    }

    /// <summary>Waits until all earlier commits are on the disk.</summary>
    private bool FlushLog()
    {
        try
        {
            // A commit that waits for the disk takes all earlier ones along, but it has to write something itself.
            using var command = _flushConnection.CreateCommand();
            command.CommandText = "SELECT pg_logical_emit_message(true, 'cloud', '')";
            command.ExecuteNonQuery();
            return true;
        }
        catch (Exception error) when (error is DbException or InvalidOperationException)
        {
            Log.Warning($"[Cloud] The last changes may not be on the disk: {error.Message}");
            return false;
        }
    }

    /// <summary>Translates the few words of the SQLite dialect that differ.</summary>
    private static string Translate(string sql)
    {
        if (!sql.StartsWith("CREATE TABLE", StringComparison.Ordinal))
            return sql.Replace("instr(", "strpos(");
        return WholeNumber().Replace(sql.Replace("TEXT", "TEXT COLLATE \"C\""), "BIGINT")
            .Replace("AUTOINCREMENT", "").Replace("WITHOUT ROWID", "");
    }

    private void Listen(Action onChanged)
    {
        _listener.Open();
        _listener.Notification += (_, notification) =>
        {
            if (notification.PID == _connection.ProcessID)
                return;
            Interlocked.Increment(ref _version);
            onChanged();
        };
        using var listen = _listener.CreateCommand();
        listen.CommandText = "LISTEN " + Channel;
        listen.ExecuteNonQuery();
        _listening = WaitAsync();

        async Task WaitAsync()
        {
            try
            {
                while (true)
                    await _listener.WaitAsync(_end.Token).ConfigureAwait(false);
            }
            catch (Exception error)
            {
                // The database is lost, or this server ends.
                if (error is not (DbException or OperationCanceledException or InvalidOperationException))
                    Log.Failure(error);
                onChanged();
            }
        }
    }

    [GeneratedRegex(@"\bINTEGER\b")]
    private static partial Regex WholeNumber();
}
