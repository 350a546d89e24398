using System.Data.Common;

namespace Backend.Tests;

/// <summary>Transactions and savepoints of the cloud's database.</summary>
public class CloudStoreTests : DevicesTest
{
    [Fact]
    public void AFailedSavepointTakesBackOnlyItself()
    {
        using var store = OpenStore();
        store.Execute("CREATE TABLE IF NOT EXISTS numbers (number INTEGER PRIMARY KEY)");
        store.Write(() =>
        {
            Add(1);
            store.WriteInSavepoint(() => Add(2));
            // The error may be reported by a later statement, but must be thrown before the savepoint ends.
            Assert.ThrowsAny<DbException>(() => store.WriteInSavepoint(() => Add(3) && Add(1)));
            Assert.Throws<FormatException>(() => store.WriteInSavepoint(() =>
                Add(4) && store.QueryNumber("SELECT MAX(number) FROM numbers") == 4
                    ? throw new FormatException() : false));
            Assert.Throws<FormatException>(() => store.WriteInSavepoint<bool>(() =>
                Add(5) ? throw new FormatException() : false));
            return store.WriteInSavepoint(() => Add(6));
        });
        Assert.Throws<FormatException>(() => store.Write<bool>(() => Add(7) ? throw new FormatException() : false));

        // Outside a transaction, each write is committed at once.
        Add(8);
        using var other = OpenStore();
        Assert.Equal([1, 2, 6, 8], other.Query(
            "SELECT number FROM numbers ORDER BY number", static row => row.GetInt64(0)));

        bool Add(long number)
        {
            store.ExecuteDeferred("INSERT INTO numbers VALUES ($1)", number);
            return true;
        }
    }

    private protected virtual CloudStore OpenStore() => new Backend.SqliteStore(CloudFile);
}
