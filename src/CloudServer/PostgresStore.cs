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
    private readonly CancellationTokenSource _end = new();
    private Task _listening = Task.CompletedTask;
    private long _version = 1;

    /// <param name="onChanged">Called from any thread when another server has written, or the database is lost. May be
    /// null.</param>
    public PostgresStore(string connection, Action? onChanged = null)
    {
        NpgsqlConnectionStringBuilder options = new(connection) { Pooling = false, MaxAutoPrepare = 200 };
        NpgsqlDataSourceBuilder builder = new(options.ToString());
        // Only basic types are stored here, so the list of the database's types needn't be loaded.
        builder.ConfigureTypeLoading(static types => types.EnableTypeLoading(false));
        _source = builder.Build();
        (_connection, _listener) = (_source.CreateConnection(), _source.CreateConnection());
        try
        {
            _connection.Open();
            // A server that vanishes inside a transaction must not block the others forever.
            Run("SET idle_in_transaction_session_timeout = '30s'");
            Run("SET lock_timeout = '30s'");
            // Prepared plans stay as they were best for an empty table. Without these, a large one is read by its
            // indexes.
            Run("SET enable_seqscan = off; SET enable_bitmapscan = off; SET jit = off");
            if (onChanged is null)
                return;
            // Email addresses are compared without regard to letter case.
            Write(() => Run("""
                CREATE COLLATION IF NOT EXISTS nocase
                    (provider = icu, locale = 'und-u-ks-level2', deterministic = false)
                """));
            Listen(onChanged);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public override long Version => Interlocked.Read(ref _version);

    public override bool IsLost => _connection.State != ConnectionState.Open || _listener.State != ConnectionState.Open;

    /// <summary>Takes a lock for all writers, as SQLite has for its file, so that commits have one order.</summary>
    protected override string BeginWrite => "BEGIN; SELECT pg_advisory_xact_lock(5021)";

    protected override string BeginRead => "BEGIN ISOLATION LEVEL REPEATABLE READ READ ONLY";

    protected override string CommitWrite => $"NOTIFY {Channel}; COMMIT";

    public override bool IsLockTimeout(DbException error) =>
        error is PostgresException { SqlState: PostgresErrorCodes.LockNotAvailable };

    /// <summary>Also includes cancelled statements, serialization errors, and a standby server that is still
    /// read-only.</summary>
    public override bool IsTemporary(DbException error) => error is PostgresException
    {
        SqlState: ['5', '3' or '7' or '8', ..] or ['4', '0', ..] or PostgresErrorCodes.ReadOnlySqlTransaction
            or PostgresErrorCodes.DataCorrupted or PostgresErrorCodes.IndexCorrupted,
    };

    public override void Dispose()
    {
        _end.Cancel();
        base.Dispose();
        _connection.Dispose();
        // Disposing the connection while it still waits for notifications would fail.
        _listening.Wait(CloseTimeout);
        _listener.Dispose();
        _source.Dispose();
    }

    protected override DbCommand Compile(string sql, int parameters)
    {
        var command = _connection.CreateCommand();
        command.CommandText = Translate(sql);
        for (var i = 0; i < parameters; i++)
            command.Parameters.Add(new NpgsqlParameter());
        return command;
    }

    protected override void RollBack()
    {
        if (!IsLost)
            Run("ROLLBACK");
    }

    /// <summary>Translates the few words of the SQLite dialect that differ.</summary>
    private static string Translate(string sql)
    {
        if (!sql.StartsWith("CREATE TABLE", StringComparison.Ordinal))
            return sql.Replace("instr(", "strpos(");
        // A BLOB column takes any type in SQLite. The cloud only stores texts in it.
        return WholeNumber().Replace(PlainText().Replace(sql.Replace("BLOB", "TEXT"), "TEXT COLLATE \"C\""), "BIGINT")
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

    [GeneratedRegex(@"\bTEXT\b(?! UNIQUE COLLATE)")]
    private static partial Regex PlainText();

    [GeneratedRegex(@"\bINTEGER\b")]
    private static partial Regex WholeNumber();
}
