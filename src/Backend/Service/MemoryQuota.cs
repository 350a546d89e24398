using System.Net;
using System.Net.Sockets;

namespace Backend;

/// <summary>Limits the memory of simultaneous calls from each network address. Further calls wait in a fair queue of
/// that address.</summary>
/// <param name="ofPlace">Bytes for each network address. The last call may exceed it.</param>
internal sealed class MemoryQuota(int ofPlace)
{
    /// <summary>The bytes that each call counts in addition to its length.</summary>
    private const int OfCall = 16 << 10;

    private readonly Lock _gate = new();
    private readonly Dictionary<string, Place> _places = [];

    /// <summary>Returns the key for a network address. IPv6 addresses with the same first 48 bits are one: a single
    /// customer can get that many, and at most 256 households share them.</summary>
    public static string PlaceOf(IPAddress? address) => address switch
    {
        null => "unknown",
        { IsIPv4MappedToIPv6: true } => address.MapToIPv4().ToString(),
        { AddressFamily: AddressFamily.InterNetworkV6 } =>
            new IPAddress([.. address.GetAddressBytes().AsSpan(0, 6), .. new byte[10]]).ToString(),
        _ => address.ToString(),
    };

    /// <summary>Waits until there is memory for a call. Disposing the result releases it.</summary>
    /// <param name="who">The keys in the fair queue of the address; always the same number.</param>
    public async Task<IDisposable> TakeAsync(string place, int bytes, CancellationToken end, params object[] who)
    {
        Share share = new(this, place, Math.Min(bytes + OfCall, ofPlace), who);
        lock (_gate)
        {
            if (!_places.TryGetValue(place, out var there))
                _places[place] = there = new(ofPlace);
            there.Waiting.Enqueue(share, who);
            there.LetIn();
        }

        await using (end.Register(() => share.Turn.TrySetCanceled(end)))
            await share.Turn.Task;
        return share;
    }

    private void GiveBack(string name, int size)
    {
        lock (_gate)
        {
            var place = _places[name];
            place.Taken -= size;
            place.LetIn();
            if (place.Taken == 0)
                _places.Remove(name);
        }
    }

    private sealed class Place(int most)
    {
        public int Taken { get; set; }

        public FairQueue<Share> Waiting { get; } = new();

        /// <summary>Lets waiting calls begin while there is memory. Skips cancelled ones.</summary>
        public void LetIn()
        {
            while (Taken < most && Waiting.TryDequeue(out var next))
            {
                Waiting.Charge(next.Size, next.Who);
                if (next.Turn.TrySetResult())
                    Taken += next.Size;
            }
        }
    }

    private sealed class Share(MemoryQuota all, string place, int size, object[] who) : IDisposable
    {
        public object[] Who => who;

        public int Size => size;

        public TaskCompletionSource Turn { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public void Dispose() => all.GiveBack(place, Size);
    }
}
