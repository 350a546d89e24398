using Backend;
using Npgsql;

namespace CloudServer.Tests;

public sealed class BusyDatabaseTests
{
    [Fact]
    public void WhoeverHasWaitedInVainForAnotherServerWritesOnceThatIsDone()
    {
        var database = Postgres.Database();
        using PostgresStore store = new(database, heard: static () => { });
        store.Run("SET lock_timeout = '100ms'");
        using (NpgsqlConnection other = new(database))
        {
            other.Open();
            using NpgsqlCommand hold = new("SELECT pg_advisory_lock(5021)", other);
            hold.ExecuteNonQuery();
            Assert.True(store.IsBusy(Assert.Throws<PostgresException>(() => store.Write(static () => 1))));
            hold.CommandText = "SELECT pg_advisory_unlock(5021)";
            hold.ExecuteNonQuery();
        }

        Assert.Equal(2, store.Write(static () => 2));
    }

    /// <summary>Otherwise their devices would forget what they had to say.</summary>
    [Fact]
    public void WhoeverComesWhileAnotherComputerTakesOverComesAgain()
    {
        using PostgresStore store = new(Postgres.Database(), heard: static () => { });
        store.Run("SET default_transaction_read_only = on");
        var error = Assert.Throws<PostgresException>(
            () => store.Write(() => store.Run("CREATE TABLE IF NOT EXISTS t (n INTEGER)")));
        Assert.IsType<LaterException>(store.Explain(error));
    }
}
