using System.Net;
using System.Net.Sockets;

namespace Backend;

/// <summary>Limits the memory of simultaneous calls from each network address. Further calls wait in a fair queue of
/// that address.</summary>
/// <param name="ofPlace">Bytes for each network address. The last call may exceed it.</param>
internal sealed class MemoryQuota(int ofPlace)
{
    /// <summary>The bytes that each call counts in addition to its length.</summary>
    private const int BytesPerCall = 16 << 10;

    private readonly Lock _lock = new();
    private readonly Dictionary<string, Network> _networks = [];

    /// <summary>Returns the key for a network address. IPv6 addresses with the same first 48 bits are one: a single
    /// customer can get that many, and at most 256 households share them.</summary>
    public static string NetworkOf(IPAddress? address) => address switch
    {
        null => "unknown",
        { IsIPv4MappedToIPv6: true } => address.MapToIPv4().ToString(),
        { AddressFamily: AddressFamily.InterNetworkV6 } =>
            new IPAddress([.. address.GetAddressBytes().AsSpan(0, 6), .. new byte[10]]).ToString(),
        _ => address.ToString(),
    };

    /// <summary>Waits until there is memory for a call. Disposing the result releases it.</summary>
    /// <param name="who">The keys in the fair queue of the address; always the same number.</param>
    public async Task<IDisposable> AcquireAsync(string place, int bytes, CancellationToken end, params object[] who)
    {
        Lease share = new(this, place, Math.Min(bytes + BytesPerCall, ofPlace), who);
        lock (_lock)
        {
            if (!_networks.TryGetValue(place, out var there))
                _networks[place] = there = new(ofPlace);
            there.Waiting.Enqueue(share, who);
            there.AdmitWaiting();
        }

        await using (end.Register(() => share.Admitted.TrySetCanceled(end)))
            await share.Admitted.Task;
        return share;
    }

    private void Release(string name, int size)
    {
        lock (_lock)
        {
            var place = _networks[name];
            place.UsedBytes -= size;
            place.AdmitWaiting();
            if (place.UsedBytes == 0)
                _networks.Remove(name);
        }
    }

    private sealed class Network(int most)
    {
        public int UsedBytes { get; set; }

        public FairQueue<Lease> Waiting { get; } = new();

        /// <summary>Lets waiting calls begin while there is memory. Skips cancelled ones.</summary>
        public void AdmitWaiting()
        {
            while (UsedBytes < most && Waiting.TryDequeue(out var next))
            {
                Waiting.Charge(next.Size, next.Who);
                if (next.Admitted.TrySetResult())
                    UsedBytes += next.Size;
            }
        }
    }

    private sealed class Lease(MemoryQuota all, string place, int size, object[] who) : IDisposable
    {
        public object[] Who => who;

        public int Size => size;

        public TaskCompletionSource Admitted { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public void Dispose() => all.Release(place, Size);
    }
}
