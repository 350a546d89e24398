using Tirro.Model;

namespace Tirro.Tests;

public sealed class OfflineTests : ApplicationTest
{
    /// <summary>The network fails at different steps of the start, and comes back.</summary>
    [Theory]
    [InlineData("Splash")]
    [InlineData("Main")]
    public void CompletesTheStartOnceThereIsANetwork(string scene)
    {
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => IsLoaded(scene));
        // Without the options, a new learner would see the onboarding.
        if (scene == "Main")
            WaitForOptions(Host);
        Cloud.SimulatesOffline = true;
        Host.Step(60 * 20);
        Thread.Sleep(100);
        Host.Step(60 * 20);
        Cloud.SimulatesOffline = false;
        Host.StepQuicklyUntil(() => IsOpen);
        Assert.True(CoreModelLocator.CoreModel.Value.ProfileLoaded);
    }
}
