using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Spare.Tests;

public sealed class ServiceManagerConfigurationTests : StageTest
{
    private readonly List<string> _lines = [];

    public ServiceManagerConfigurationTests()
    {
        LogOutput.LineWritten += Hear;
    }

    protected override void CleanUp()
    {
        LogOutput.LineWritten -= Hear;
    }

    private void Hear(LogLine line) => _lines.Add($"{line.Level} {line.Text.TrimEnd()}");

    [Fact]
    public void ASceneOnItsOwnStartsItsServicesWhenItWakes()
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
