using Orvo.Remoting;
using Orvo.Remoting.Analytics;

namespace Orvo.Tests.Services;

public sealed class ConnectivityTests : StageTest
{
    private readonly List<string?> _reports = [];

    public ConnectivityTests()
    {
        AnalyticsEvent.DirectLogging = (_, parameters) =>
        {
            lock (_reports)
                _reports.Add(parameters.GetValueOrDefault("result") as string);
        };
    }

    /// <summary>Advances the test's time. The loop runs on other threads, which get a chance after every half
    /// second.</summary>
    private void Run(Func<bool> until)
    {
        for (var i = 0; i < 5000 && !until(); i++)
        {
            Host.Step(30);
            Thread.Sleep(1);
        }
    }

    private string[] LoggedDelays() =>
        [.. Host.Log.Select(l => l.Text.Trim()).Where(t => t.Contains("Waiting for")).Select(t => t.Split(' ')[^1])];

    [Fact]
    public void IncreasesTheDelayAndReportsEachResultOnce()
    {
        var answer = "closed";
        List<bool> changes = [];
        Connectivity connectivity = new(
            "Test", new[] { "a", "b" }.Select(name => new Connectivity.Tester(() => Task.FromResult(answer), name)),
            30);
        connectivity.OnConnectivityChanged += changes.Add;
        Run(() => LoggedDelays().Length > 7);
        Assert.Equal(["0.2s", "0.4s", "0.8s", "1.6s", "3.2s", "6.4s", "8s", "8s"], LoggedDelays().Take(8));
        answer = "ok";
        Run(() => connectivity.IsConnectionAvailable);
        answer = "closed again";
        Run(() => !connectivity.IsConnectionAvailable);
        connectivity.Stop();
        Assert.Equal([true, false], changes);
        Assert.Equal(["closed", "closed", "success", "closed again", "closed again"], _reports.OfType<string>());
    }

    [Fact]
    public void AFailingListenerDoesNotAffectOthers()
    {
        List<string> events = [];
        Connectivity connectivity = new("Test", [new(() => Task.FromResult("ok"), "a")], 30);
        connectivity.OnConnectivityChanged += _ => throw new FormatException("a page");
        connectivity.OnConnectivityChanged += _ => events.Add("changed");
        connectivity.OnReady += () => events.Add("ready");
        Run(() => connectivity.IsConnectionAvailable);
        connectivity.Stop();
        Assert.Equal(["changed", "ready"], events);
        Assert.Contains("a page", Assert.Single(TakeExceptions()).Text);
    }
}
