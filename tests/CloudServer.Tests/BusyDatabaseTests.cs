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
}
