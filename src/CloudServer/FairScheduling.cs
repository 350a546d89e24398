using Microsoft.AspNetCore.Http.Features;

namespace CloudServer;

/// <summary>Lets network addresses take turns on the threads of the pool, so that thousands of connections from one
/// address delay the others no more than a single one.</summary>
internal static class FairScheduling
{
    private static readonly Dictionary<string, Address> Busy = [];

    /// <summary>Completes when it is the turn of a network address, and of this caller there.</summary>
    public static Task YieldAsync(string address)
    {
        TaskCompletionSource turn = new();
        lock (Busy)
        {
            if (!Busy.TryGetValue(address, out var queue))
            {
                Busy[address] = queue = new(address);
                ThreadPool.UnsafeQueueUserWorkItem(queue, preferLocal: false);
            }

            queue.Waiting.Enqueue(turn);
        }

        return turn.Task;
    }

    /// <summary>Upgrades a request to a WebSocket whose reads yield. A device can keep a WebSocket busy by control
    /// frames alone, which this program never sees.</summary>
    public sealed class UpgradeFeature(IHttpUpgradeFeature upgrade, string address) : IHttpUpgradeFeature
    {
        public bool IsUpgradableRequest => upgrade.IsUpgradableRequest;

        public async Task<Stream> UpgradeAsync() => new FairStream(await upgrade.UpgradeAsync(), address);
    }

    /// <summary>A network address whose connections wait for a turn. It is a job of the pool, which runs one turn and
    /// then queues behind the other addresses.</summary>
    private sealed class Address(string address) : IThreadPoolWorkItem
    {
        public Queue<TaskCompletionSource> Waiting { get; } = [];

        public void Execute()
        {
            TaskCompletionSource turn;
            lock (Busy)
                turn = Waiting.Dequeue();
            // The connection goes on here, until it waits for something.
            turn.SetResult();
            lock (Busy)
            {
                if (Waiting.Count == 0)
                    Busy.Remove(address);
                else
                    ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
            }
        }
    }
}
