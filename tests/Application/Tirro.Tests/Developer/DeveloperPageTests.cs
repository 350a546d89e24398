/*
 * Operates the developer page like a user and checks what reaches the cloud, the clipboard and the
 * log; one test checks the events for leaving and returning to the window. Tap sets the pace of
 * the clicks by stepping the host after each one.
 */
using Backend;
using Modules.UI;

namespace Tirro.Tests;

public sealed class DeveloperPageTests : ApplicationTest
{
    [Fact]
    public void SevenQuickTapsReportTheDevice()
    {
        Open("developer/");
        var signal = Cloud.Workflows.Root.Child("tov/v1/signal").Child(Cloud.Accounts.CurrentUser!.Uid);
        // Seven taps with 40 steps between them are too slow to count. The 60 steps that follow
        // give a wrongly sent report time to arrive.
        Tap(7, pause: 40);
        Host.Step(60);
        Assert.False(Wait(signal.GetValueAsync()).Exists);
        Tap(7, pause: 1);
        Host.StepUntil(() => Wait(signal.GetValueAsync()).Exists);
        Assert.Equal(Host.Device.Model, $"{Wait(signal.Child("device").GetValueAsync()).Value}");
    }

    [Fact]
    public void CopiesTheInstallationTokenWithoutLoggingIt()
    {
        Open("developer/");
        Host.Click("Copy the installation token");
        Host.StepUntil(() => Host.Clipboard.Length > 0);
        Assert.Equal(Cloud.GetInstallationToken(), Host.Clipboard);
        Assert.DoesNotContain(Host.Log, line => line.Text.Contains(Host.Clipboard));
    }

    [Fact]
    public void RaisesEventsWhenTheWindowIsMinimised()
    {
        List<string> events = [];
        Open();
        TaskSwitch.OnEnterBackground += () => events.Add("away");
        TaskSwitch.OnEnterForeground += () => events.Add("back");
        Host.Pause();
        Host.Resume();
        Host.Step();
        Assert.Equal(["away", "back"], events);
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
