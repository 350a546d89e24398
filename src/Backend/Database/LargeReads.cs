using System.Collections.Concurrent;

namespace Backend;

/// <summary>Reads nodes that hold years of somebody's progress on connections and threads beside the cloud's own:
/// others are answered meanwhile.</summary>
/// <param name="open">Opens the cloud's database once more.</param>
internal sealed class LargeReads(Func<CloudStore> open) : IDisposable
{
    /// <summary>So many values are read at once within a few milliseconds.</summary>
    public const int Few = 5000;

    /// <summary>A whole class may begin together. Each takes up to 200 MB while it is read.</summary>
    private const int MostAtOnce = 3;

    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(2);

    private readonly SemaphoreSlim _turns = new(MostAtOnce);
    private readonly ConcurrentBag<CloudStore> _free = [];

    /// <param name="known">The digest of what the caller has: if nothing has changed since, that is the answer. Empty if
    /// it has nothing.</param>
    public async Task<object?> ReadAsync(string instance, string[] path, int most, string known)
    {
        await _turns.WaitAsync().ConfigureAwait(false);
        try
        {
            return await Task.Run(() => Read(instance, path, most, known)).ConfigureAwait(false);
        }
        finally
        {
            _turns.Release();
        }
    }

    public void Dispose()
    {
        SpinWait.SpinUntil(() => _turns.CurrentCount == MostAtOnce, LongestEnd);
        foreach (var store in _free)
            store.Dispose();
    }

    private object? Read(string instance, string[] path, int most, string known)
    {
        var store = _free.TryTake(out var free) ? free : open();
        try
        {
            NodeStore nodes = new(store);
            var value = known.Length > 0 && nodes.DigestOf(instance, path) == known
                ? known
                : nodes.Read(instance, path, most);
            _free.Add(store);
            return value;
        }
        catch
        {
            // Its connection may have been lost.
            store.Dispose();
            throw;
        }
    }
}
