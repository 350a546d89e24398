/*
 * Lets a PostgresStore meet a database that is locked, written to by a second connection, or
 * read-only. Writes exclude each other through an advisory lock, which the tests hold from another
 * connection or from within another write. Failures that pass must be turned into
 * RetryLaterException.
 */
using Backend;
using Npgsql;

namespace CloudServer.Tests;

public sealed class BusyDatabaseTests
{
    /// <param name="patience">The database setting that limits the waiting time.</param>
    [Theory]
    [InlineData("lock_timeout")]
    [InlineData("statement_timeout")]
    public void AWriteSucceedsOnceAnotherServerReleasesTheLock(string patience)
    {
        var database = Postgres.Database();
        using PostgresStore store = new(database, onChanged: static () => { });
        store.Execute($"SET {patience} = '100ms'");
        using (NpgsqlConnection other = new(database))
        {
            other.Open();
            using NpgsqlCommand hold = new("SELECT pg_advisory_lock(5021)", other);
            // The lock belongs to the session, so it stays held after this command until it is
            // released below.
            hold.ExecuteNonQuery();
            var error = Assert.Throws<PostgresException>(() => store.Write(static () => 1));
            Assert.IsType<RetryLaterException>(store.ToCloudException(error));
            hold.CommandText = "SELECT pg_advisory_unlock(5021)";
            hold.ExecuteNonQuery();
        }

        // The same store is used again, so the failed write must not have left its connection in a
        // broken transaction.
        Assert.Equal(2, store.Write(static () => 2));
    }

    [Fact]
    public async Task AWriteSeesWhatAnotherServerHasWrittenWhileItWaited()
    {
        var database = Postgres.Database();
        using PostgresStore store = new(database), other = new(database);
        store.Execute("CREATE TABLE t (n INTEGER)");
        // An administrator may have changed the default.
        store.Execute("SET default_transaction_isolation = 'repeatable read'");
        // The task is returned and awaited only after the outer write has ended. Waiting for it
        // inside would never end, as it needs the lock that the outer write holds.
        await other.Write(() =>
        {
            AddFirstRow(other);
            var write = Task.Run(() => store.Write(() => AddFirstRow(store)));
            // Goes on once a lock request in this database is really waiting. A write that did not
            // wait ends the spinning too, instead of hanging the test.
            SpinWait.SpinUntil(() => write.IsCompleted || other.QueryValue("""
                SELECT 1 FROM pg_locks JOIN pg_database AS d ON d.oid = database
                    WHERE datname = current_database() AND NOT granted
                """) is not null);
            return write;
        });
        // Had the second write taken its snapshot before it waited, it would not see the first row
        // and would add another, making two.
        Assert.Equal(1, other.QueryNumber("SELECT count(*) FROM t"));

        static int AddFirstRow(PostgresStore store) =>
            store.Execute("INSERT INTO t SELECT 1 WHERE NOT EXISTS (SELECT 1 FROM t)");
    }

    /// <summary>Otherwise the device would lose its pending writes.</summary>
    [Fact]
    public void AWriteDuringAFailoverCanBeRetried()
    {
        using PostgresStore store = new(Postgres.Database(), onChanged: static () => { });
        // Stands for a server that accepts reads only, so that creating the table fails.
        store.Execute("SET default_transaction_read_only = on");
        var error = Assert.Throws<PostgresException>(
            () => store.Write(() => store.Execute("CREATE TABLE IF NOT EXISTS t (n INTEGER)")));
        Assert.IsType<RetryLaterException>(store.ToCloudException(error));
    }
}
