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
            hold.ExecuteNonQuery();
            var error = Assert.Throws<PostgresException>(() => store.Write(static () => 1));
            Assert.IsType<RetryLaterException>(store.ToCloudException(error));
            hold.CommandText = "SELECT pg_advisory_unlock(5021)";
            hold.ExecuteNonQuery();
        }

        Assert.Equal(2, store.Write(static () => 2));
    }

    /// <summary>Otherwise the device would lose its pending writes.</summary>
    [Fact]
    public void AWriteDuringAFailoverCanBeRetried()
    {
        using PostgresStore store = new(Postgres.Database(), onChanged: static () => { });
        store.Execute("SET default_transaction_read_only = on");
        var error = Assert.Throws<PostgresException>(
            () => store.Write(() => store.Execute("CREATE TABLE IF NOT EXISTS t (n INTEGER)")));
        Assert.IsType<RetryLaterException>(store.ToCloudException(error));
    }
}
