using System.Data;
using System.Data.Common;
using System.Text.RegularExpressions;
using Npgsql;

namespace CloudServer;

/// <summary>A PostgreSQL database, which several servers may share. Each tells the others when it has
/// written.</summary>
internal sealed partial class PostgresStore : CloudStore
{
    private const string Channel = "cloud";

    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(5);

    private readonly NpgsqlDataSource _source;
    private readonly NpgsqlConnection _connection;
    private readonly NpgsqlConnection _news;
    private readonly CancellationTokenSource _end = new();
    private Task _listening = Task.CompletedTask;
    private long _version = 1;

    /// <param name="heard">Called from any thread when another server has written, or the database has gone. None where
    /// nobody wants to know.</param>
    public PostgresStore(string connection, Action? heard = null)
    {
        NpgsqlConnectionStringBuilder options = new(connection) { Pooling = false, MaxAutoPrepare = 200 };
        NpgsqlDataSourceBuilder builder = new(options.ToString());
        // Only plain types are stored here, so nobody has to ask for the list of all that the database knows.
        builder.ConfigureTypeLoading(static types => types.EnableTypeLoading(false));
        _source = builder.Build();
        (_connection, _news) = (_source.CreateConnection(), _source.CreateConnection());
        try
        {
            _connection.Open();
            // A server that vanishes in the middle of something must not hold up the others for ever.
            Run("SET idle_in_transaction_session_timeout = '30s'");
            Run("SET lock_timeout = '30s'");
            // It goes on with what was best while a table was empty. Of a large one, it should read no more than it needs.
            Run("SET enable_seqscan = off; SET enable_bitmapscan = off; SET jit = off");
            if (heard is null)
                return;
            // Addresses are the same in any letter case.
            Write(() => Run("""
                CREATE COLLATION IF NOT EXISTS nocase
                    (provider = icu, locale = 'und-u-ks-level2', deterministic = false)
                """));
            Listen(heard);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public override long Version => Interlocked.Read(ref _version);

    public override bool IsLost => _connection.State != ConnectionState.Open || _news.State != ConnectionState.Open;

    /// <summary>The lock is what SQLite has for the whole file: one writer at a time, in one order for all.</summary>
    protected override string BeginWrite => "BEGIN; SELECT pg_advisory_xact_lock(5021)";

    protected override string BeginRead => "BEGIN ISOLATION LEVEL REPEATABLE READ READ ONLY";

    protected override string CommitWrite => $"NOTIFY {Channel}; COMMIT";

    public override bool IsBusy(DbException error) =>
        error is PostgresException { SqlState: PostgresErrorCodes.LockNotAvailable };

    /// <summary>Whoever runs the database may also have broken something off, or another computer has taken its place
    /// and isn't ready for that.</summary>
    public override bool IsUnable(DbException error) => error is PostgresException
    {
        SqlState: ['5', '3' or '7' or '8', ..] or ['4', '0', ..] or PostgresErrorCodes.ReadOnlySqlTransaction
            or PostgresErrorCodes.DataCorrupted or PostgresErrorCodes.IndexCorrupted,
    };

    public override void Dispose()
    {
        _end.Cancel();
        base.Dispose();
        _connection.Dispose();
        // A connection can't be closed while it is just found to be lost.
        _listening.Wait(LongestEnd);
        _news.Dispose();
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

    /// <summary>The few words that differ from SQLite's.</summary>
    private static string Translate(string sql)
    {
        if (!sql.StartsWith("CREATE TABLE", StringComparison.Ordinal))
            return sql.Replace("instr(", "strpos(");
        // SQLite keeps anything as it is where others want to know what it will be; here that is a text.
        return WholeNumber().Replace(PlainText().Replace(sql.Replace("BLOB", "TEXT"), "TEXT COLLATE \"C\""), "BIGINT")
            .Replace("AUTOINCREMENT", "").Replace("WITHOUT ROWID", "");
    }

    private void Listen(Action heard)
    {
        _news.Open();
        _news.Notification += (_, news) =>
        {
            if (news.PID == _connection.ProcessID)
                return;
            Interlocked.Increment(ref _version);
            heard();
        };
        using var listen = _news.CreateCommand();
        listen.CommandText = "LISTEN " + Channel;
        listen.ExecuteNonQuery();
        _listening = WaitAsync();

        async Task WaitAsync()
        {
            try
            {
                while (true)
                    await _news.WaitAsync(_end.Token).ConfigureAwait(false);
            }
            catch (Exception error)
            {
                // The database has gone, or this server ends.
                if (error is not (DbException or OperationCanceledException or InvalidOperationException))
                    Log.Failure(error);
                heard();
            }
        }
    }

    [GeneratedRegex(@"\bTEXT\b(?! UNIQUE COLLATE)")]
    private static partial Regex PlainText();

    [GeneratedRegex(@"\bINTEGER\b")]
    private static partial Regex WholeNumber();
}
