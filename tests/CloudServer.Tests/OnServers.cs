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
    private readonly string _database = Postgres.Database();

    private protected override CloudStore OpenStore() => new PostgresStore(_database);
}

public sealed class StoreOnPostgres : CloudStoreTests
{
    private readonly string _database = Postgres.Database();

    private protected override CloudStore OpenStore() => new PostgresStore(_database);
}
