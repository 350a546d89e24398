/*
 * Checks how remote configuration values reach the app: from defaults, from a change published
 * while it runs, and from a fetch that succeeds only after the network returns. The device is
 * launched before the service is requested. Host steps move the retries forward, and the log shows
 * how far they have come.
 */
using Modules.Init;
using Orvo.Remoting;
using Ostra.Cloud.Firebase;

namespace Tirro.Tests;

public sealed class RemoteConfigTests : LaunchedDevicesTest
{
    [Fact]
    public void AppliesAChangeDespiteAListenerThatFails()
    {
        var (here, operators) = (AddDevice("a"), AddDevice("b"));
        Launch(here);
        var config = Wait(ServiceManager.Get<IRemoteConfig>());
        config.SetDefaultConfig(new Dictionary<string, object> { ["t3_tasks"] = 2 });
        // A key with only a default reports Default as its source, an unknown key reports None.
        Assert.Equal((2, ValueSource.Default, ValueSource.None), (
            config.GetInt("t3_tasks"), config.GetSource("t3_tasks"), config.GetSource("t3_none")));
        Wait(here.SettleAsync());
        var received = 0;
        // This listener is added first on purpose. An ordinary event call would stop at its
        // exception and never reach the second listener.
        config.OnConfigChanged += () => throw new InvalidOperationException("Faulty listener.");
        config.OnConfigChanged += () => received = config.GetInt("t3_tasks");
        Wait(operators.Configuration.PublishAsync("t3_tasks", "5"));
        Host.WaitUntil(() => received == 5);
        Assert.Equal(ValueSource.Remote, config.GetSource("t3_tasks"));
        Host.WaitUntil(() => Host.Log.Any(l => l.Level == LogLevel.Error && l.Text.Contains("Faulty listener.")));
        Wait(config.Fetch(forceImmediate: true).Then(static () => true));
    }

    [Fact]
    public void StartsWithoutANetworkAndFetchesTheValuesLater()
    {
        var cloud = AddDevice("a");
        Wait(cloud.Configuration.PublishAsync("t3_tasks", "5"));
        Launch(cloud);
        cloud.SimulatesOffline = true;
        var request = ServiceManager.Get<IRemoteConfig>();
        Host.WaitUntil(() => Retries(1));
        // One failed attempt is not enough to give up. After the second wait the service is
        // delivered anyway, with its initial fetch still open.
        Assert.True(request.IsPending);
        // The wait is announced shortly before it begins, on another thread.
        Host.StepUntil(() => Retries(2));
        Host.StepUntil(() => !request.IsPending);
        var config = request.Value;
        Assert.True(config.InitialFetch.IsPending);
        cloud.SimulatesOffline = false;
        Host.StepUntil(() => !config.InitialFetch.IsPending);
        Assert.Equal(5, config.GetInt("t3_tasks"));

        bool Retries(int seconds) => Host.Log.Any(l => l.Text.Contains($"Waiting {seconds}s to retry"));
    }

    [Fact]
    public void FetchingTheConfigurationKeepsWaitingMessages()
    {
        var cloud = AddDevice("a");
        Launch(cloud);
        var token = Wait(cloud.Messaging.GetTokenAsync());
        Wait(
            cloud.Messaging.SendAsync(token, new("Hello", null, new Dictionary<string, string> { ["url"] = "home/" })));
        // The message is sent before anything asks for the notification service. Loading the
        // configuration must not use it up.
        Wait(ServiceManager.Get<IRemoteConfig>());
        Wait(cloud.SettleAsync());
        Host.Step();
        var notifications = Wait(ServiceManager.Get<FirebaseNotificationService>());
        Host.WaitUntil(() => notifications.Message.Value?.Data["url"] == "home/");
    }
}
