using System.Data.Common;

namespace Backend;

/// <summary>Reads nodes that hold years of somebody's progress, one after the other, on a connection and a thread beside
/// the cloud's own: others are answered meanwhile.</summary>
/// <param name="open">Opens the cloud's database once more.</param>
internal sealed class LargeReads(Func<CloudStore> open) : IDisposable
{
    /// <summary>So many values are read at once within a few milliseconds.</summary>
    public const int Few = 5000;

    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(2);

    private readonly SemaphoreSlim _turn = new(1);
    private CloudStore? _store;

    public async Task<object?> ReadAsync(string instance, string[] path, int most)
    {
        await _turn.WaitAsync().ConfigureAwait(false);
        try
        {
            return await Task.Run(() => new NodeStore(_store ??= open()).Read(instance, path, most))
                .ConfigureAwait(false);
        }
        catch (DbException)
        {
            // It may have been lost; the next one begins anew.
            _store?.Dispose();
            _store = null;
            throw;
        }
        finally
        {
            _turn.Release();
        }
    }

    public void Dispose()
    {
        if (_turn.Wait(LongestEnd))
            _store?.Dispose();
    }
}
