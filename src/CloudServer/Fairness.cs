using Microsoft.AspNetCore.Http.Features;

namespace CloudServer;

/// <summary>Somebody may send ever more before anything of it is answered. Others have their turn in between.</summary>
internal static class Fairness
{
    /// <summary>Completes after all that others want already.</summary>
    public static Task LetOthersGo() => Task.Factory.StartNew(
        static () => { }, CancellationToken.None, TaskCreationOptions.PreferFairness, TaskScheduler.Default);

    /// <summary>For the connection of a device, which may be kept busy without a single message.</summary>
    public sealed class Upgrade(IHttpUpgradeFeature upgrade) : IHttpUpgradeFeature
    {
        public bool IsUpgradableRequest => upgrade.IsUpgradableRequest;

        public async Task<Stream> UpgradeAsync() => new Arriving(await upgrade.UpgradeAsync());
    }

    private sealed class Arriving(Stream connection) : PassingStream(connection)
    {
        public override async ValueTask<int> ReadAsync(
            Memory<byte> buffer, CancellationToken cancellationToken = default)
        {
            var reading = base.ReadAsync(buffer, cancellationToken);
            if (reading.IsCompleted)
                await LetOthersGo();
            return await reading;
        }
    }
}
