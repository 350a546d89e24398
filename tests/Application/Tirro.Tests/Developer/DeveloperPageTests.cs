using Modules.UI;

namespace Tirro.Tests;

public sealed class DeveloperPageTests : ApplicationTest
{
    [Fact]
    public void SevenQuickTapsMakeTheDeviceKnown()
    {
        Open("developer/");
        var signal = Cloud.Workflows.Root.Child("tov/v1/signal").Child(Cloud.Accounts.CurrentUser!.Uid);
        Tap(7, pause: 40);
        Host.Step(60);
        Assert.False(Wait(signal.GetValueAsync()).Exists);
        Tap(7, pause: 1);
        Host.StepUntil(() => Wait(signal.GetValueAsync()).Exists);
        Assert.Equal(Host.Device.Model, $"{Wait(signal.Child("device").GetValueAsync()).Value}");
    }

    [Fact]
    public void ATokenIsCopiedAndNeverLogged()
    {
        Open("developer/");
        Host.Click("Copy the installation token");
        Host.StepUntil(() => Host.Clipboard.Length > 0);
        Assert.Equal(Cloud.GetInstallationToken(), Host.Clipboard);
        Assert.DoesNotContain(Host.Log, line => line.Text.Contains(Host.Clipboard));
    }

    [Fact]
    public void AMinimisedWindowIsToldToWhoeverListens()
    {
        List<string> heard = [];
        Open();
        TaskSwitch.OnEnterBackground += () => heard.Add("away");
        TaskSwitch.OnEnterForeground += () => heard.Add("back");
        Host.Pause();
        Host.Resume();
        Host.Step();
        Assert.Equal(["away", "back"], heard);
    }

    private void Tap(int count, int pause)
    {
        for (var i = 0; i < count; i++)
        {
            Host.Click("Smoke signal");
            Host.Step(pause);
        }
    }
}
