using System.Net;
using System.Net.Sockets;

namespace Backend;

/// <summary>How much may be under way at once for each place that devices call from. Whoever wants more waits until
/// some of it is done, in turn with others there, and nobody elsewhere waits with them.</summary>
/// <param name="ofPlace">Bytes. The last call may go beyond that.</param>
internal sealed class MemoryQuota(int ofPlace)
{
    /// <summary>The shortest call is some work, too.</summary>
    private const int OfCall = 16 << 10;

    private readonly Lock _gate = new();
    private readonly Dictionary<string, Place> _places = [];

    /// <summary>Of the newer kind, a household or a school has all addresses that begin with the same 56 or 64 bits.
    /// But whoever asks gets those that begin with the same 48 for nothing, and would be thousands of places.
    /// Neighbours who share these are at most 256 households, for which one place has room.</summary>
    public static string PlaceOf(IPAddress? address) => address switch
    {
        null => "unknown",
        { IsIPv4MappedToIPv6: true } => address.MapToIPv4().ToString(),
        { AddressFamily: AddressFamily.InterNetworkV6 } =>
            new IPAddress([.. address.GetAddressBytes().AsSpan(0, 6), .. new byte[10]]).ToString(),
        _ => address.ToString(),
    };

    /// <summary>Completes when it is this call's turn. What it gives back is for the next.</summary>
    /// <param name="who">Keys of the queue at the place, the same number for all.</param>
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

        /// <summary>Those who have gone meanwhile take nothing.</summary>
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
