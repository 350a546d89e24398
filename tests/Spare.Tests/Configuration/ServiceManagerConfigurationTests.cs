using Modules.Init;

namespace Spare.Tests;

public sealed class ServiceManagerConfigurationTests : StageTest
{
    private readonly List<string> _lines = [];

    public ServiceManagerConfigurationTests()
    {
        LogOutput.LineWritten += AddLine;
    }

    protected override void CleanUp()
    {
        LogOutput.LineWritten -= AddLine;
    }

    private void AddLine(LogLine line) => _lines.Add($"{line.Level} {line.Text.TrimEnd()}");

    [Fact]
    public void StartsTheServicesOfAScene()
    {
        AppIdentityConfiguration identity = new("", "", "app", "shared", "");
        Show(new SceneObject("Services")
        {
            new ServiceManagerConfiguration
            {
                AppIdentityConfiguration = identity, Services = [new DummyAuthenticatedUser()],
            },
        });
        Assert.Equal(identity, ServiceManager.Get<IAppIdentityConfiguration>().Value);
        Assert.Null(ServiceManager.Get<IAuthenticatedUser>().Value.Value);
    }
}
