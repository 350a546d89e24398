using System.Data.Common;

namespace Backend;

/// <summary>The database that the cloud is kept in, as one thread sees it. Values are always parameters: $1, $2 and so
/// on. Statements are written as SQLite knows them, and compiled once.</summary>
internal abstract class CloudStore : IDisposable
{
    private readonly Dictionary<string, DbCommand> _commands = [];

    public bool IsInTransaction { get; private set; }

    /// <summary>How many transactions have written.</summary>
    public long Writes { get; private set; }

    /// <summary>Another number after each commit of others.</summary>
    public abstract long Version { get; }

    /// <summary>Begins a transaction in which nobody else writes.</summary>
    protected abstract string BeginWrite { get; }

    /// <summary>Begins one in which everything that is read is of the same moment.</summary>
    protected abstract string BeginRead { get; }

    /// <summary>Ends a transaction that has written.</summary>
    protected virtual string CommitWrite => "COMMIT";

    /// <summary>After such a transaction.</summary>
    protected virtual void Written()
    {
    }

    public int Run(string sql, params ReadOnlySpan<object?> values) => Command(sql, values).ExecuteNonQuery();

    /// <summary>The first value of the first row; none if there is no row.</summary>
    public object? Value(string sql, params ReadOnlySpan<object?> values) =>
        Command(sql, values).ExecuteScalar() is { } value and not DBNull ? value : null;

    public string? Text(string sql, params ReadOnlySpan<object?> values) => Value(sql, values) as string;

    public long Number(string sql, params ReadOnlySpan<object?> values) =>
        Value(sql, values) is long number ? number : 0;

    public List<T> Rows<T>(string sql, Func<DbDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        List<T> rows = [];
        Each(sql, row => rows.Add(read(row)), values);
        return rows;
    }

    /// <summary>For more rows than memory should hold.</summary>
    public void Each(string sql, Action<DbDataReader> hear, params ReadOnlySpan<object?> values) => While(
        sql,
        row =>
        {
            hear(row);
            return true;
        },
        values);

    /// <summary>Until somebody has heard enough.</summary>
    public void While(string sql, Func<DbDataReader, bool> hear, params ReadOnlySpan<object?> values)
    {
        using var reader = Command(sql, values).ExecuteReader();
        while (reader.Read() && hear(reader))
        {
        }
    }

    /// <summary>It can't be reached any more, and nothing brings it back.</summary>
    public virtual bool IsLost => false;

    /// <summary>All tables are there now, in the same transaction.</summary>
    public virtual void Seal()
    {
    }

    /// <summary>Others were writing for too long.</summary>
    public abstract bool IsBusy(DbException error);

    /// <summary>The disk is full, has failed or can only be read. Whoever has something to keep is not to blame, and it
    /// may be over soon.</summary>
    public abstract bool IsUnable(DbException error);

    /// <summary>What whoever has asked is told.</summary>
    public CloudException Explain(DbException error) => IsBusy(error)
        ? new LaterException($"No answer came in time from this server: {error.Message}", error)
        : IsUnable(error) ? new LaterException($"An internal error has occurred: {error.Message}", error)
        : new CloudException(CloudError.Unknown, $"An internal error has occurred: {error.Message}", error);

    /// <summary>Completes when no power cut can take back what was written before. False if that went wrong.</summary>
    public virtual Task<bool> OnDiskAsync() => Task.FromResult(true);

    /// <summary>All or nothing, and nobody else writes in between.</summary>
    public T Write<T>(Func<T> change)
    {
        var result = Transaction(BeginWrite, change, CommitWrite);
        if (!IsInTransaction)
        {
            Writes++;
            Written();
        }

        return result;
    }

    /// <summary>Inside a transaction: what fails takes back only itself.</summary>
    /// <exception cref="InvalidOperationException">The database has ended the transaction.</exception>
    public T WriteApart<T>(Func<T> change)
    {
        Run("SAVEPOINT apart");
        var isDone = false;
        try
        {
            var result = change();
            isDone = true;
            return result;
        }
        finally
        {
            End(isDone);
        }

        void End(bool isWhole)
        {
            try
            {
                if (!isWhole)
                    Run("ROLLBACK TO apart");
                Run("RELEASE apart");
            }
            catch (DbException error)
            {
                throw new InvalidOperationException("The transaction has ended.", error);
            }
        }
    }

    /// <summary>Everything that is read inside is of the same moment.</summary>
    public T Read<T>(Func<T> look) => Transaction(BeginRead, look, "COMMIT");

    public virtual void Dispose()
    {
        foreach (var command in _commands.Values)
            command.Dispose();
    }

    /// <summary>A new command with parameters, in the words of this database.</summary>
    protected abstract DbCommand Compile(string sql, int parameters);

    /// <summary>After an error: some databases have rolled back by themselves.</summary>
    protected abstract void RollBack();

    private T Transaction<T>(string begin, Func<T> body, string commit)
    {
        if (IsInTransaction)
            return body();
        IsInTransaction = true;
        var isDone = false;
        try
        {
            // Where others write for too long, it may have begun all the same.
            Run(begin);
            var result = body();
            Run(commit);
            isDone = true;
            return result;
        }
        finally
        {
            IsInTransaction = false;
            if (!isDone)
                RollBack();
        }
    }

    private DbCommand Command(string sql, ReadOnlySpan<object?> values)
    {
        if (!_commands.TryGetValue(sql, out var command))
            _commands[sql] = command = Compile(sql, values.Length);
        for (var i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }
}
