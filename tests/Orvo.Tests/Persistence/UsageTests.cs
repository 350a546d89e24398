using Modules.Init;
using Orvo.Core.Persistence;
using Orvo.Core.User;
using Orvo.Usage;

namespace Orvo.Tests.Persistence;

public sealed class UsageTests : StageTest
{
    private sealed class Profile : IUserProfilePersistentValueFactory, IFirstLaunchAnalytics
    {
        public List<string> Reported { get; } = [];

        public void SetFirstLaunch(string name, string value) => Reported.Add($"{name}={value}");

        public Task<IObservablePersistentValue<T>> CreateForKey<T>(string profileKey, T defaultValue) =>
            Task.FromResult<IObservablePersistentValue<T>>(new ApplicationPersistentValue<T>(profileKey, defaultValue));

        public Task<IObservablePersistentValue<T>> CreateForKey<T>(string profileKey) =>
            throw new NotSupportedException();
    }

    private readonly Profile _profile = new();
    private readonly AuthenticatedUser _user = new() { Value = new UserIdentity { Uid = "u1" } };

    private UsageModel Launch()
    {
        UsageModel model = new();
        model.Begin(_user, _profile, _profile);
        Host.WaitUntil(() => model.IsInitialized);
        return model;
    }

    [Fact]
    public void ReportsTheFirstLaunchAndCountsSessions()
    {
        var model = Launch();
        Assert.Equal(("20300515", "1.0.0", 1), (model.FirstLaunch, model.FirstVersion, model.SessionCount));
        Assert.Equal(["headless_1st=20300515", "headless_1st_ver=1.0.0"], _profile.Reported);
        Host.Time.Advance(TimeSpan.FromMinutes(59));
        Assert.Equal(1, Launch().SessionCount);
        Host.Time.Advance(TimeSpan.FromMinutes(2));
        var third = Launch();
        Assert.Equal((2, 2, 2), (third.SessionCount, third.SessionCountSinceInstall, third.SessionCountSinceUpgrade));
    }

    [Theory]
    [InlineData("9999-12-31T23:59:59.0000000Z")]
    [InlineData("2031-01-01T00:00:00.0000000Z")]
    public void CountsASessionAfterAWrongClock(string end)
    {
        Host.Stage.Preferences.Set("usage/session_end", end);
        Assert.Equal(1, Launch().SessionCount);
    }

    [Fact]
    public void KeepsTheFirstLaunchOfAnotherDevice()
    {
        Host.Stage.Preferences.Set("usage/first_launch", "20210102");
        Host.Stage.Preferences.Set("usage/first_version", "0.9");
        var upgrades = 0;
        UsageModel model = new() { OnUpgrade = () => upgrades++ };
        model.Begin(_user, _profile, _profile);
        Host.WaitUntil(() => model.IsInitialized);
        Assert.Equal(
            ("20210102", "0.9", "1.0.0", 1), (model.FirstLaunch, model.FirstVersion, model.InstalledVersion, upgrades));
    }

    [Theory]
    [InlineData(null, LaunchType.Install, 1, 1)]
    [InlineData("1.0.0", LaunchType.Default, 6, 4)]
    [InlineData("1.9.2", LaunchType.Upgrade, 5, 1)]
    [InlineData("0.9.0", LaunchType.MajorUpgrade, 5, 1)]
    public void DetectsTheKindOfLaunch(string? installed, LaunchType kind, int total, int sinceUpgrade)
    {
        if (installed is not null)
            UsageManager.InstalledVersion = installed;
        (UsageManager.SessionCountTotal, UsageManager.SessionCountSinceUpgrade) = (5, 3);
        List<LaunchType> launches = [];
        UsageManager manager = new();
        manager.Launched.AddListener(launches.Add);
        Show(new SceneObject("Usage") { manager });
        Assert.Equal([kind], launches);
        Assert.Equal((total, sinceUpgrade), (UsageManager.SessionCountTotal, UsageManager.SessionCountSinceUpgrade));
    }

    [Fact]
    public void ALongTimeInTheBackgroundCountsAsALaunch()
    {
        UsageManager manager = new();
        Show(new SceneObject("Usage") { manager });
        Assert.Equal(1, manager.Day);
        List<LaunchType> launches = [];
        manager.Launched.AddListener(launches.Add);
        foreach (var minutes in new[] { 59, 61 })
        {
            Host.Pause();
            Host.Time.Advance(TimeSpan.FromMinutes(minutes));
            Host.Resume();
        }

        Assert.Equal([LaunchType.FromBackground], launches);
        Host.Time.Advance(TimeSpan.FromHours(22));
        Assert.Equal(2, manager.Day);
    }

    [Fact]
    public void MeasuresFramesPerSecond()
    {
        FpsTracker tracker = new() { EnableOnStart = true };
        Show(new SceneObject("Frames") { tracker });
        Host.Step(60 * 3 + 5);
        Assert.Equal((60, 60), (tracker.LastFps, tracker.MaxFps));
        Assert.InRange(tracker.AverageFps, 59, 60);
        tracker.Enabled = false;
        tracker.Enabled = true;
        Assert.Equal(0, tracker.AverageFps);
    }

    [Fact]
    public void CountsSkippedIdleFramesAsDrawn()
    {
        FpsTracker tracker = new() { EnableOnStart = true };
        Show(new SceneObject("Frames") { tracker });
        Host.StepUntil(() => Host.IsAtRest);
        for (var i = 0; i < 40; i++)
        {
            Assert.True(Host.IsAtRest);
            Host.Time.Advance(TimeSpan.FromMilliseconds(83));
            Host.Step();
        }

        Assert.Equal((60, 60), (tracker.LastFps, tracker.MaxFps));
    }
}
