using System.Data.Common;

namespace Backend;

/// <summary>A connection to the cloud's database, for one thread. Statements are in SQLite's dialect, with values as
/// parameters $1, $2 and so on. A variable limit is written as "LIMIT $1 + 0": SQLite plans a statement anew each time
/// that its limit is a parameter alone. The last row of a range is found by "ORDER BY … LIMIT 1": for MAX, PostgreSQL
/// may read the whole range.</summary>
internal abstract class CloudStore : IDisposable
{
    /// <summary>The version of the database's format. Increment it with each change of the tables, or of what is stored
    /// in them, and convert earlier databases in the same release: otherwise a server refuses its own, and learners'
    /// programs set theirs aside. Earlier programs refuse the new format.</summary>
    protected const int FormatVersion = 2;

    protected const string BeginSavepoint = "SAVEPOINT apart";
    private const string EndSavepoint = "RELEASE apart";

    public bool IsInTransaction { get; private set; }

    /// <summary>The number of write transactions so far.</summary>
    public long WriteCount { get; private set; }

    /// <summary>A number that changes after each commit of another process, so that it can be polled cheaply.</summary>
    public abstract long Version { get; }

    /// <summary>Begins a write transaction, in which no other process can write.</summary>
    protected abstract void BeginWrite();

    /// <summary>Begins a read transaction, in which all reads see the same state.</summary>
    protected abstract void BeginRead();

    protected virtual void CommitWrite() => Execute("COMMIT");

    /// <summary>Called after each committed write transaction.</summary>
    protected virtual void OnCommitted()
    {
    }

    /// <summary>Runs a statement, and returns the number of changed rows.</summary>
    public abstract int Execute(string sql, params ReadOnlySpan<object?> values);

    /// <summary>Runs a statement that returns no rows. Within a transaction, a database on a server gets it
    /// together with the next statement, which also throws its errors: a round trip takes longer than most
    /// statements.</summary>
    public virtual void ExecuteDeferred(string sql, params ReadOnlySpan<object?> values) => Execute(sql, values);

    /// <summary>Returns the first value of the first row; null if there is no row.</summary>
    public object? QueryValue(string sql, params ReadOnlySpan<object?> values)
    {
        using var reader = ExecuteReader(sql, values);
        return reader.Read() && reader.GetValue(0) is { } value and not DBNull ? value : null;
    }

    public string? QueryText(string sql, params ReadOnlySpan<object?> values) => QueryValue(sql, values) as string;

    public long QueryNumber(string sql, params ReadOnlySpan<object?> values) =>
        QueryValue(sql, values) is long number ? number : 0;

    public List<T> Query<T>(string sql, Func<DbDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        List<T> rows = [];
        ForEach(sql, row => rows.Add(read(row)), values);
        return rows;
    }

    /// <summary>Calls a function for each row, without keeping the rows in memory.</summary>
    public void ForEach(string sql, Action<DbDataReader> onRow, params ReadOnlySpan<object?> values) => ReadWhile(
        sql,
        row =>
        {
            onRow(row);
            return true;
        },
        values);

    /// <summary>Calls a function for each row until it returns false.</summary>
    public void ReadWhile(string sql, Func<DbDataReader, bool> onRow, params ReadOnlySpan<object?> values)
    {
        using var reader = ExecuteReader(sql, values);
        while (reader.Read() && onRow(reader))
        {
        }
    }

    /// <summary>Whether the connection to the database is lost for good. The cloud then has to be opened
    /// again.</summary>
    public virtual bool IsLost => false;

    /// <summary>Called after all tables were created, in the same transaction.</summary>
    public virtual void SaveSchemaHash()
    {
    }

    /// <summary>Whether an error means that the database was locked for too long.</summary>
    public abstract bool IsLockTimeout(DbException error);

    /// <summary>Whether an error may be temporary and isn't the caller's fault, such as a full or read-only
    /// disk.</summary>
    public abstract bool IsTemporary(DbException error);

    /// <summary>Converts an error of the database to one for the device.</summary>
    public CloudException ToCloudException(DbException error) => IsLockTimeout(error)
        ? new RetryLaterException($"No answer came in time from this server: {error.Message}", error)
        : IsTemporary(error) ? new RetryLaterException($"An internal error has occurred: {error.Message}", error)
        : new CloudException(CloudError.Unknown, $"An internal error has occurred: {error.Message}", error);

    /// <summary>Completes when all earlier writes are safe on the disk. Returns false if that has failed.</summary>
    public virtual Task<bool> FlushAsync() => Task.FromResult(true);

    /// <summary>Runs a function in a write transaction.</summary>
    public T Write<T>(Func<T> change)
    {
        var result = Transaction(BeginWrite, change, CommitWrite);
        if (!IsInTransaction)
        {
            WriteCount++;
            OnCommitted();
        }

        return result;
    }

    /// <summary>Runs a function in a savepoint, inside a transaction: an exception rolls back only this
    /// function.</summary>
    /// <exception cref="InvalidOperationException">The database has ended the transaction.</exception>
    public T WriteInSavepoint<T>(Func<T> change)
    {
        ExecuteDeferred(BeginSavepoint);
        try
        {
            var result = change();
            // The errors of deferred statements belong to this change, not to the next one.
            SendDeferred();
            ExecuteDeferred(EndSavepoint);
            return result;
        }
        catch
        {
            try
            {
                RollBackToSavepoint();
            }
            catch (DbException error)
            {
                throw new InvalidOperationException("The transaction has ended.", error);
            }

            throw;
        }
    }

    /// <summary>Runs a function in a read transaction, in which all reads see the same state.</summary>
    public T Read<T>(Func<T> read) => Transaction(BeginRead, read, () => Execute("COMMIT"));

    public abstract void Dispose();

    protected abstract DbDataReader ExecuteReader(string sql, ReadOnlySpan<object?> values);

    /// <summary>Runs the deferred statements now.</summary>
    protected virtual void SendDeferred()
    {
    }

    protected virtual void RollBackToSavepoint()
    {
        Execute("ROLLBACK TO apart");
        ExecuteDeferred(EndSavepoint);
    }

    /// <summary>Rolls back after an error, unless the database has done so itself.</summary>
    protected abstract void RollBack();

    private T Transaction<T>(Action begin, Func<T> body, Action commit)
    {
        if (IsInTransaction)
            return body();
        IsInTransaction = true;
        var isDone = false;
        try
        {
            // Inside the try: a locked database may have begun the transaction all the same.
            begin();
            var result = body();
            commit();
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
}
