using System.Net;
using System.Net.Sockets;

namespace CloudServer;

/// <summary>Limits the memory of simultaneous calls from each network address. Further calls wait in a fair queue of
/// that address.</summary>
/// <param name="bytesPerAddress">Bytes for each network address. The last call may exceed it.</param>
internal sealed class MemoryQuota(int bytesPerAddress)
{
    /// <summary>The bytes that each call counts in addition to its length.</summary>
    private const int BytesPerCall = 16 << 10;

    private readonly Lock _lock = new();
    private readonly Dictionary<string, Network> _networks = [];

    /// <summary>Returns the key for a network address. IPv6 addresses with the same first 48 bits have the same key: a
    /// single customer of a provider can get that many, and at most 256 households share them.</summary>
    public static string GetNetworkKey(IPAddress? address) => address switch
    {
        null => "unknown",
        { IsIPv4MappedToIPv6: true } => address.MapToIPv4().ToString(),
        { AddressFamily: AddressFamily.InterNetworkV6 } =>
            new IPAddress([.. address.GetAddressBytes().AsSpan(0, 6), .. new byte[10]]).ToString(),
        _ => address.ToString(),
    };

    /// <summary>Waits until there is memory for a call. Disposing the result releases it.</summary>
    /// <param name="queueKeys">The keys in the fair queue of the address; always the same number.</param>
    public async Task<IDisposable> AcquireAsync(
        string address, int bytes, CancellationToken cancellation, params object[] queueKeys)
    {
        Lease lease = new(this, address, Math.Min(bytes + BytesPerCall, bytesPerAddress), queueKeys);
        lock (_lock)
        {
            if (!_networks.TryGetValue(address, out var network))
                _networks[address] = network = new(bytesPerAddress);
            network.Waiting.Enqueue(lease, queueKeys);
            network.AdmitWaiting();
        }

        await using (cancellation.Register(() => lease.Admitted.TrySetCanceled(cancellation)))
            await lease.Admitted.Task;
        return lease;
    }

    private void Release(string address, int size)
    {
        lock (_lock)
        {
            var network = _networks[address];
            network.UsedBytes -= size;
            network.AdmitWaiting();
            if (network.UsedBytes == 0)
                _networks.Remove(address);
        }
    }

    /// <summary>The calls of one network address.</summary>
    private sealed class Network(int maxBytes)
    {
        public int UsedBytes { get; set; }

        public FairQueue<Lease> Waiting { get; } = new();

        /// <summary>Lets waiting calls begin while there is memory. Skips cancelled ones.</summary>
        public void AdmitWaiting()
        {
            while (UsedBytes < maxBytes && Waiting.TryDequeue(out var next))
            {
                Waiting.Charge(next.Size, next.QueueKeys);
                if (next.Admitted.TrySetResult())
                    UsedBytes += next.Size;
            }
        }
    }

    /// <summary>The memory of one call, which may still wait for it.</summary>
    private sealed class Lease(MemoryQuota quota, string address, int size, object[] queueKeys) : IDisposable
    {
        public object[] QueueKeys => queueKeys;

        public int Size => size;

        public TaskCompletionSource Admitted { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public void Dispose() => quota.Release(address, Size);
    }
}
