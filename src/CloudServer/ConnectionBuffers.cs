using System.Collections.Concurrent;

namespace CloudServer;

/// <summary>Looks after all that is in memory only until somebody's device takes it, or says the rest of it. A slow
/// line has its time, unless so much is held at one place that the others there would suffer.</summary>
internal sealed class ConnectionBuffers : BackgroundService
{
    /// <summary>Bytes at one place.</summary>
    private const long Much = 64 << 20;

    private readonly ConcurrentDictionary<ConnectionBuffer, bool> _all = [];

    /// <param name="end">Breaks off the connection.</param>
    public ConnectionBuffer Begin(string place, Action end)
    {
        ConnectionBuffer held = new(place, end);
        _all[held] = true;
        return held;
    }

    public void End(ConnectionBuffer held) => _all.TryRemove(held, out _);

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        using PeriodicTimer timer = new(TimeSpan.FromSeconds(1));
        while (await timer.WaitForNextTickAsync(stoppingToken))
        {
            var busy = _all.Keys.Where(static held => held.IsWaiting).ToList();
            var crowded = busy.GroupBy(static held => held.Place, static held => held.Bytes)
                .Where(static place => place.Sum() > Much)
                .Select(static place => place.Key).ToHashSet();
            foreach (var held in busy)
                try
                {
                    held.EndIfStuck(crowded.Contains(held.Place));
                }
                catch (Exception error)
                {
                    // It may just have gone. Whatever leaves this loop ends the server.
                    Log.Warning($"[Server] A connection could not be broken off: {error.Message}");
                }
        }
    }
}

/// <summary>What is held for one connection, in one direction.</summary>
internal sealed class ConnectionBuffer(string place, Action end)
{
    private long _bytes;
    private long _since;
    private long _moved;

    public string Place => place;

    public long Bytes => Interlocked.Read(ref _bytes);

    /// <summary>For the device.</summary>
    public bool IsWaiting => Interlocked.Read(ref _since) > 0;

    public void Add(long bytes) => Interlocked.Add(ref _bytes, bytes);

    /// <summary>From now on the device has to do something.</summary>
    /// <param name="bytes">How many it should take.</param>
    public void Wait(int bytes = 0)
    {
        Interlocked.Exchange(ref _moved, bytes);
        Interlocked.Exchange(ref _since, Environment.TickCount64);
    }

    /// <summary>It has said some more.</summary>
    public void Move(int bytes) => Interlocked.Add(ref _moved, bytes);

    public void GoOn() => Interlocked.Exchange(ref _since, 0);

    public void EndIfStuck(bool isCrowded)
    {
        // In this order, for the device may have begun anew in between.
        var moved = Interlocked.Read(ref _moved);
        var since = Interlocked.Read(ref _since);
        var (patience, bytesOfSecond) = isCrowded ? (2, 128 << 10) : (30, 2 << 10);
        if (since > 0 && Environment.TickCount64 - since >
            1000 * (patience + moved / bytesOfSecond))
            end();
    }
}
