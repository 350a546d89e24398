namespace Backend;

/// <summary>How much may be written in a day by each account, and from each place, which can make many accounts. No
/// learner comes near it, but a stranger could fill the disk.</summary>
/// <param name="ofAccount">Bytes, as they come over the connection.</param>
/// <param name="ofPlace">By all accounts together.</param>
internal sealed class Allowance(long ofAccount, long ofPlace, TimeProvider time)
{
    private const int MostKnown = 10_000;

    /// <summary>Whoever says more has something kept.</summary>
    private const int LongestQuestion = 1000;

    /// <summary>What is kept of a device or an account that nobody ever uses, with room to spare.</summary>
    private const int OfNew = 50_000;

    private readonly Dictionary<string, Share> _accounts = [];
    private readonly Dictionary<string, Share> _places = [];

    /// <exception cref="LaterException">It is used up, and grows again little by little.</exception>
    public void Count(Caller caller, CallData call, bool isChange)
    {
        if (!isChange && call.Length <= LongestQuestion)
            return;
        var account = caller.Uid ?? caller.Address;
        var taken = Add(_accounts, account, call.Length, ofAccount);
        // Whoever is refused here has used nothing up.
        Keep(_places, caller.Address, Add(_places, caller.Address, call.Length, ofPlace));
        Keep(_accounts, account, taken);
    }

    /// <summary>There is one device or account more.</summary>
    /// <exception cref="LaterException">There were too many.</exception>
    public void CountNew(Caller caller)
    {
        if (!caller.IsHere)
            Keep(_places, caller.Address, Add(_places, caller.Address, OfNew, ofPlace));
    }

    private static void Keep(Dictionary<string, Share> all, string who, Share share)
    {
        if (all.Count == MostKnown)
            all.Clear();
        all[who] = share;
    }

    private Share Add(Dictionary<string, Share> all, string who, int bytes, long ofDay)
    {
        var now = time.GetUtcNow();
        var (taken, since) = all.GetValueOrDefault(who, new(0, now));
        taken = Math.Max(0, taken - ofDay * (now - since).Duration().TotalDays) + bytes;
        return taken <= ofDay
            ? new(taken, now)
            : throw new LaterException("More has been written from there than anybody should need in a day.");
    }

    private readonly record struct Share(double Taken, DateTimeOffset Time);
}
