using Backend.Tests;

namespace CloudServer.Tests;

// Whatever a cloud file does for its devices, a server does for those of other computers.

public sealed class AccountsOnAServer : AccountTests
{
    protected override CloudPlace Prepare() => new RunningServer(Folder);
}

public sealed class ConfigurationOnAServer : ConfigurationTests
{
    protected override CloudPlace Prepare() => new RunningServer(Folder);
}

public sealed class DatabaseOnAServer : DatabaseTests
{
    protected override CloudPlace Prepare() => new RunningServer(Folder);
}

public sealed class FlowsOnAServer : FlowTests
{
    protected override CloudPlace Prepare() => new RunningServer(Folder);
}

public sealed class MessagesOnAServer : SchedulerTests
{
    protected override CloudPlace Prepare() => new RunningServer(Folder);
}

public sealed class ServicesOnAServer : ServiceTests
{
    protected override CloudPlace Prepare() => new RunningServer(Folder);
}
