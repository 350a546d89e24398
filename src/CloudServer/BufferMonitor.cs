using System.Collections.Concurrent;

namespace CloudServer;

/// <summary>Watches the memory of messages that are being received or sent, and closes connections that are too slow.
/// The more memory a network address takes, the faster its connections have to be.</summary>
internal sealed class BufferMonitor : BackgroundService
{
    /// <summary>From this number of bytes on, the connections of a network address have to be faster.</summary>
    private const long CrowdedAddressBytes = 64 << 20;

    private readonly ConcurrentDictionary<BufferUsage, bool> _buffers = [];

    /// <summary>Begins to watch one direction of a connection, until <see cref="StopWatching"/> is called.</summary>
    /// <param name="close">Closes the connection.</param>
    public BufferUsage StartWatching(string address, Action close)
    {
        BufferUsage buffer = new(address, close);
        _buffers[buffer] = true;
        return buffer;
    }

    public void StopWatching(BufferUsage buffer) => _buffers.TryRemove(buffer, out _);

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        using PeriodicTimer timer = new(TimeSpan.FromSeconds(1));
        while (await timer.WaitForNextTickAsync(stoppingToken))
        {
            var busy = _buffers.Keys.Where(static buffer => buffer.IsWaiting).ToList();
            var crowdedAddresses = busy.GroupBy(static buffer => buffer.Address, static buffer => buffer.Bytes)
                .Where(static address => address.Sum() > CrowdedAddressBytes)
                .Select(static address => address.Key).ToHashSet();
            foreach (var buffer in busy)
            {
                try
                {
                    buffer.CloseIfTooSlow(crowdedAddresses.Contains(buffer.Address));
                }
                catch (Exception error)
                {
                    // The connection may just have closed. An exception outside the loop would end the server.
                    Log.Warning($"[Server] A connection that is too slow couldn't be closed: {error.Message}");
                }
            }
        }
    }
}

/// <summary>The memory of messages for one connection, in one direction.</summary>
internal sealed class BufferUsage(string address, Action close)
{
    private long _bytes;

    /// <summary>When the current wait has begun, in milliseconds since the system's start; 0 while the server doesn't
    /// wait.</summary>
    private long _waitingSince;

    /// <summary>The bytes that the device should receive, or has sent, in the current wait. Each gives it a little more
    /// time.</summary>
    private long _progress;

    public string Address => address;

    public long Bytes => Interlocked.Read(ref _bytes);

    /// <summary>Whether the server waits for the device to receive or send something.</summary>
    public bool IsWaiting => Interlocked.Read(ref _waitingSince) > 0;

    public void Add(long bytes) => Interlocked.Add(ref _bytes, bytes);

    /// <summary>Begins to wait for the device.</summary>
    /// <param name="bytes">How many bytes the device should receive; 0 if it should send something.</param>
    public void BeginWaiting(int bytes = 0)
    {
        Interlocked.Exchange(ref _progress, bytes);
        Interlocked.Exchange(ref _waitingSince, Environment.TickCount64);
    }

    /// <summary>Counts bytes that the device has sent, for which it gets more time.</summary>
    public void AddProgress(int bytes) => Interlocked.Add(ref _progress, bytes);

    public void EndWaiting() => Interlocked.Exchange(ref _waitingSince, 0);

    public void CloseIfTooSlow(bool isCrowded)
    {
        // Read the bytes first: the next wait may begin between the two lines.
        var progress = Interlocked.Read(ref _progress);
        var since = Interlocked.Read(ref _waitingSince);
        // Allowed time: a grace period, plus a second for each bytesPerSecond of progress.
        var (graceSeconds, bytesPerSecond) = isCrowded ? (2, 128 << 10) : (30, 2 << 10);
        if (since > 0 && Environment.TickCount64 - since >
            1000 * (graceSeconds + progress / bytesPerSecond))
        {
            close();
        }
    }
}
