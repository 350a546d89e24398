namespace CloudServer;

/// <summary>What may be under way at once of the calls from each place. Somebody's large ones don't hold up the many
/// small ones of the others there.</summary>
internal sealed class CallShares
{
    private const int LongestSmall = 16 << 10;

    private readonly Shares _small = new(1 << 20);
    private readonly Shares _large = new(1 << 20);

    /// <summary>Completes when it is this call's turn. What it gives back is for the next.</summary>
    /// <param name="who">Each at the place has a turn, however many connections somebody asks on.</param>
    public Task<IShare> TakeAsync(string place, int bytes, CancellationToken end, params object[] who) =>
        (bytes <= LongestSmall ? _small : _large).TakeAsync(place, bytes, end, who);
}
