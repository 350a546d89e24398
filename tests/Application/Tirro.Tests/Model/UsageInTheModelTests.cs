/*
 * Plays a first launch against an observable model and checks both places where it leaves its
 * mark: the analytics report and the stored usage data. The usage object works through a cursor on
 * the model, so writes made on either side must be visible to the other once a batch is applied.
 */
using Orvo.Core.User;
using Tirro.Model;

namespace Tirro.Tests;

public sealed class UsageInTheModelTests : StageTest
{
    private sealed class Report : IFirstLaunchAnalytics
    {
        public List<string> Values { get; } = [];

        /// <summary>
        /// Drops the names, so the assertion rests on the order of the values: date, then version.
        /// </summary>
        public void SetFirstLaunch(string name, string value) => Values.Add(value);
    }

    /// <summary>The model only contains a write at the end of the frame, but the first launch reads it at
    /// once.</summary>
    [Fact]
    public void TheFirstLaunchIsNotAnUpgrade()
    {
        MutableObservable<TirroModel> model = new(new());
        var upgrades = 0;
        TirroUsageModel usage = new(model.CursorUsageData()) { OnUpgrade = () => upgrades++ };
        Report report = new();
        var ready = usage.Begin("u1", report);
        Host.WaitUntil(() => !ready.IsPending);
        MutableObservable.ApplyUpdateBatch();

        Assert.Equal(["20300515", "1.0.0"], report.Values);
        Assert.Equal((0, "1.0.0"), (upgrades, usage.InstalledVersion));
        var kept = model.Value.UsageData;
        Assert.Equal(("20300515", "1.0.0", 1), (kept.firstLaunch, kept.firstVersion, kept.sessionCount));

        // Writes past the usage object, which passes only if SessionCount follows the model and
        // not a copy from Begin.
        model.CursorUsageData().Swap(static data => data with { sessionCount = 8 });
        MutableObservable.ApplyUpdateBatch();
        Assert.Equal(8, usage.SessionCount);
    }
}
