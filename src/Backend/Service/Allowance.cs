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

    /// <summary>What is kept of each device and each code, and of an account that nobody ever uses, with room to
    /// spare.</summary>
    private const int OfEntry = 1000;
    private const int OfAccount = 50_000;

    /// <summary>All that wait are in the cloud's memory. A learner leaves some in a day.</summary>
    private const int OfTask = 100_000;

    /// <summary>What is everybody's is looked through often. A learner counts there which songs they play.</summary>
    private const int OfCommonValue = 20_000;

    private readonly Dictionary<string, Share> _accounts = [];
    private readonly Dictionary<string, Share> _places = [];

    /// <exception cref="LaterException">It is used up, and grows again little by little.</exception>
    public void Count(Caller caller, CallData call, bool isChange)
    {
        if (isChange || call.Length > LongestQuestion)
            CountOwn(caller, call.Length);
    }

    /// <summary>It will be done at its time.</summary>
    /// <exception cref="LaterException">There were too many.</exception>
    public void CountTask(Caller caller)
    {
        if (!caller.IsHere)
            CountOwn(caller, OfTask);
    }

    /// <exception cref="LaterException">There were too many.</exception>
    public void CountCommon(Caller caller, int values)
    {
        if (!caller.IsHere)
            CountOwn(caller, (long)values * OfCommonValue);
    }

    /// <summary>There is one more.</summary>
    /// <exception cref="LaterException">There were too many.</exception>
    public void CountAccount(Caller caller) => Count(caller, OfAccount);

    /// <summary>Something small is kept that no change has brought.</summary>
    /// <exception cref="LaterException">There was too much of it.</exception>
    public void CountEntry(Caller caller) => Count(caller, OfEntry);

    private void CountOwn(Caller caller, long bytes)
    {
        var account = caller.Uid ?? caller.Address;
        var taken = Add(_accounts, account, bytes, ofAccount);
        // Whoever is refused here has used nothing up.
        Keep(_places, caller.Address, Add(_places, caller.Address, bytes, ofPlace));
        Keep(_accounts, account, taken);
    }

    private void Count(Caller caller, int bytes)
    {
        if (!caller.IsHere)
            Keep(_places, caller.Address, Add(_places, caller.Address, bytes, ofPlace));
    }

    private static void Keep(Dictionary<string, Share> all, string who, Share share)
    {
        if (all.Count == MostKnown)
            all.Clear();
        all[who] = share;
    }

    private Share Add(Dictionary<string, Share> all, string who, long bytes, long ofDay)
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
