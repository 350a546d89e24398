using Microsoft.AspNetCore.Http.Features;

namespace CloudServer;

/// <summary>Keeps a connection that sends without a pause from occupying a thread.</summary>
internal static class FairScheduling
{
    /// <summary>Completes after all work that is queued in the thread pool now.</summary>
    public static Task YieldAsync() => Task.Factory.StartNew(
        static () => { }, CancellationToken.None, TaskCreationOptions.PreferFairness, TaskScheduler.Default);

    /// <summary>Upgrades a request to a WebSocket whose reads yield. A device can keep a WebSocket busy by control
    /// frames alone, which this program never sees.</summary>
    public sealed class UpgradeFeature(IHttpUpgradeFeature upgrade) : IHttpUpgradeFeature
    {
        public bool IsUpgradableRequest => upgrade.IsUpgradableRequest;

        public async Task<Stream> UpgradeAsync() => new FairStream(await upgrade.UpgradeAsync());
    }
}
