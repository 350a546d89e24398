/*
 * Most classes inherit their tests and override only where the cloud comes from: a server with its
 * default storage, or one on PostgreSQL. The last two work on a PostgreSQL store directly, without
 * a server. One of them also counts queries, to keep the cost of replacing maps from growing
 * unnoticed.
 */
using System.Diagnostics;
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

// Runs the tests of the local cloud against servers, with each kind of storage.

public sealed class AccountsOnAServer : AccountTests
{
    protected override TestCloudLocation Prepare() => new RunningServer(Folder);
}

public sealed class AccountsOnPostgres : AccountTests
{
    protected override TestCloudLocation Prepare() => RunningServer.OnPostgres(Folder);
}

public sealed class ConfigurationOnAServer : ConfigurationTests
{
    protected override TestCloudLocation Prepare() => new RunningServer(Folder);
}

public sealed class ConfigurationOnPostgres : ConfigurationTests
{
    protected override TestCloudLocation Prepare() => RunningServer.OnPostgres(Folder);
}

public sealed class DatabaseOnAServer : DatabaseTests
{
    protected override TestCloudLocation Prepare() => new RunningServer(Folder);
}

public sealed class DatabaseOnPostgres : DatabaseTests
{
    protected override TestCloudLocation Prepare() => RunningServer.OnPostgres(Folder);
}

public sealed class FlowsOnAServer : FlowTests
{
    protected override TestCloudLocation Prepare() => new RunningServer(Folder);
}

public sealed class FlowsOnPostgres : FlowTests
{
    protected override TestCloudLocation Prepare() => RunningServer.OnPostgres(Folder);
}

public sealed class MessagesOnAServer : SchedulerTests
{
    protected override TestCloudLocation Prepare() => new RunningServer(Folder);
}

public sealed class MessagesOnPostgres : SchedulerTests
{
    protected override TestCloudLocation Prepare() => RunningServer.OnPostgres(Folder);
}

public sealed class ServicesOnAServer : ServiceTests
{
    protected override TestCloudLocation Prepare() => new RunningServer(Folder);
}

public sealed class ServicesOnPostgres : ServiceTests
{
    protected override TestCloudLocation Prepare() => RunningServer.OnPostgres(Folder);
}

public sealed class ShopOnAServer : ShopTests
{
    protected override TestCloudLocation Prepare() => new RunningServer(Folder);
}

public sealed class ShopOnPostgres : ShopTests
{
    protected override TestCloudLocation Prepare() => RunningServer.OnPostgres(Folder);
}

public sealed class NodesOnPostgres : NodeStoreTests
{
    /// <summary>
    /// Taken once for each test, so that a store opened again in the same test finds the same data.
    /// </summary>
    private readonly string _database = Postgres.Database();

    /// <summary>Other learners wait for each query of a call.</summary>
    [Fact]
    public void ReplacingAMapTakesOneQuery()
    {
        using var store = OpenStore();
        var (_, _, nodes) = CreateNodes(store);
        // Creates the 30 maps, so that both measured runs replace existing ones.
        Replace(30);
        // The queries for all maps together are left out.
        Assert.Equal(20, Replace(30) - Replace(10));

        // Returns the number of queries for replacing this many maps. With a fixed part c and one
        // query for each map, the difference is (c + 30) - (c + 10) = 20.
        int Replace(int maps)
        {
            List<NodeWrite> writes =
            [
                .. Enumerable.Range(0, maps).Select(static i => new NodeWrite(
                    ["v1", "users", "noa", $"{i}"], Tree.Normalise(new Dictionary<string, object> { ["a"] = i }))),
            ];
            return CountQueries(() => store.Write(() => nodes.RunLimited(10_000, () =>
            {
                // The old maps are removed together before the writes, so this step belongs to the
                // fixed part.
                Assert.False(nodes.RemoveBatch("default", writes.ConvertAll(static write => write.Path)));
                writes.ForEach(write => nodes.Write("default", write));
                return true;
            })));
        }
    }

    private protected override CloudStore OpenStore() => new PostgresStore(_database);

    /// <summary>Counts how often this thread sends something to the database.</summary>
    private static int CountQueries(Action action)
    {
        var count = 0;
        // The listener hears the whole process, including tests that run at the same time. The
        // action therefore has to do its queries on the calling thread, or they aren't counted.
        var thread = Environment.CurrentManagedThreadId;
        using ActivityListener listener = new()
        {
            ShouldListenTo = static source => source.Name == "Npgsql",
            Sample = (ref _) => ActivitySamplingResult.AllData,
            ActivityStarted = _ =>
            {
                if (Environment.CurrentManagedThreadId == thread)
                    count++;
            },
        };
        // Only activities started after this are reported, and disposing of the listener at the
        // return ends the counting.
        ActivitySource.AddActivityListener(listener);
        action();
        return count;
    }
}

public sealed class StoreOnPostgres : CloudStoreTests
{
    private readonly string _database = Postgres.Database();

    private protected override CloudStore OpenStore() => new PostgresStore(_database);
}
