using System.Collections.Concurrent;

namespace Backend;

/// <summary>A node as it goes over a connection. Until that is done it takes up room.</summary>
internal sealed class LargeAnswer(Stream json, IDisposable room) : IDisposable
{
    public Stream Json => json;

    public void Dispose()
    {
        json.Dispose();
        room.Dispose();
    }
}

/// <summary>Reads nodes that hold years of somebody's progress on connections and threads beside the cloud's own:
/// others are answered meanwhile.</summary>
/// <param name="open">Opens the cloud's database once more.</param>
internal sealed class LargeReads(Func<CloudStore> open) : IDisposable
{
    /// <summary>So many values are read at once within a few milliseconds.</summary>
    public const int Few = 500;

    /// <summary>A whole class may begin together, and others want to be answered meanwhile.</summary>
    private const int MostAtOnce = 3;

    /// <summary>Bytes of answers that wait at each place until their device has taken them.</summary>
    private const int MostWaiting = 256 << 20;
    private const int OfAnswer = 64 << 20;

    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(2);

    private readonly SlowWork _work = new(MostAtOnce);
    private readonly Shares _waiting = new(MostWaiting);
    private readonly ConcurrentBag<CloudStore> _free = [];

    /// <summary>Somebody at this place waits until devices there have taken theirs.</summary>
    public bool IsWanted(string place) => _waiting.IsWanted(place);

    public Task<object?> ReadAsync(Caller caller, string instance, string[] path, int most) =>
        AnswerAsync(caller, OwnerOf(path), store => new NodeStore(store).ReadJson(instance, path, most));

    /// <param name="owner">Whose things are read.</param>
    /// <param name="read">Gives them as JSON.</param>
    public async Task<object?> AnswerAsync(Caller caller, string owner, Func<CloudStore, Stream> read)
    {
        var room = await _waiting.TakeAsync(caller.Address, OfAnswer, caller.Left, owner).ConfigureAwait(false);
        Stream? json = null;
        try
        {
            json = await DoAsync(caller, owner, read).ConfigureAwait(false);
            room.Keep(json.Length);
            return new LargeAnswer(json, room);
        }
        finally
        {
            if (json is null)
                room.Dispose();
        }
    }

    /// <summary>For whoever has to make something of it.</summary>
    public Task<object?> ReadValueAsync(Caller caller, string instance, string[] path, int most) =>
        DoAsync(caller, path, store => new NodeStore(store).Read(instance, path, most));

    public void Dispose()
    {
        SpinWait.SpinUntil(() => _work.Free == MostAtOnce, LongestEnd);
        foreach (var store in _free)
            store.Dispose();
    }

    /// <summary>However many want to read somebody's nodes, and however often, others have their turn.</summary>
    private static string OwnerOf(string[] path) => Access.OwnerOf(path) ?? "";

    private Task<T> DoAsync<T>(Caller caller, string[] path, Func<CloudStore, T> read) =>
        DoAsync(caller, OwnerOf(path), read);

    private Task<T> DoAsync<T>(Caller caller, string owner, Func<CloudStore, T> read) =>
        _work.DoAsync(caller.Address, owner, () =>
        {
            caller.Left.ThrowIfCancellationRequested();
            return Use(read);
        });

    private T Use<T>(Func<CloudStore, T> read)
    {
        var store = _free.TryTake(out var free) ? free : open();
        try
        {
            var answer = read(store);
            _free.Add(store);
            return answer;
        }
        catch
        {
            // Its connection may have been lost.
            store.Dispose();
            throw;
        }
    }
}
