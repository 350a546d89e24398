namespace Backend;

/// <summary>How much may be written in a day by each account, and from each place, which can make many accounts. No
/// learner comes near it, but a stranger could fill the disk.</summary>
/// <param name="ofAccount">Bytes of what is kept, with its paths, and with what the log tells of it.</param>
/// <param name="ofPlace">By all accounts together.</param>
internal sealed class DiskQuota(long ofAccount, long ofPlace, TimeProvider time)
{
    /// <summary>An ordinary day takes less. Whoever writes more than that at a place takes nothing of what the others
    /// there need.</summary>
    private const int OfLearner = 3_000_000;

    /// <summary>Whoever says more has something kept.</summary>
    private const int LongestQuestion = 1000;

    /// <summary>What is kept of each device and each code, and of an account that nobody ever uses, with room to
    /// spare.</summary>
    private const int OfEntry = 1000;
    private const int OfAccount = 50_000;

    /// <summary>All that wait are in the cloud's memory. A learner leaves some in a day.</summary>
    private const int OfTask = 50_000;

    /// <summary>Nobody has to sign in to have it noted that they have opened a shared link. Few do so in a day.</summary>
    private const int OfTrackedLink = 50_000;

    /// <summary>What is everybody's stays for ever.</summary>
    private const int OfCommonValue = 2000;

    /// <summary>Songs that somebody plays in a day. Whoever counts more wants something else.</summary>
    private const int MostPlays = 500;

    /// <summary>All of them are remembered, and looked at whenever an account is deleted.</summary>
    private const int MostOwnedPlaces = 20;

    private readonly DailyQuota _accounts = new(ofAccount, time);
    private readonly DailyQuota _learners = new(ofPlace, time);
    private readonly DailyQuota _others = new(ofPlace, time);
    private readonly DailyQuota _newAccounts = new(ofPlace, time);
    private readonly DailyQuota _entries = new(ofPlace, time);
    private readonly DailyQuota _trackedLinks = new(ofPlace, time);
    private readonly DailyQuota _plays = new(MostPlays, time);

    public static LaterException TooMuch =>
        new("More has been written from there than anybody should need in a day.");

    public bool HasLeft(Caller caller, long bytes) => caller.IsHere || (caller.Uid ?? caller.Token) is var who
        && _accounts.HasLeft(who, bytes) && PoolOf(who, bytes).HasLeft(caller.Address, bytes);

    /// <exception cref="LaterException">There was too much of it.</exception>
    public void Count(Caller caller, long bytes) => Count(caller.Uid ?? caller.Token, caller.Address, bytes);

    /// <summary>A call that is no change, but may have something kept.</summary>
    /// <exception cref="LaterException">There was too much of it.</exception>
    public void CountQuestion(Caller caller, CallData call)
    {
        if (call.Length > LongestQuestion)
            Count(caller, call.Length);
    }

    /// <summary>Something is written for somebody who hasn't sent it.</summary>
    /// <param name="place">Where they are; empty for this process.</param>
    /// <exception cref="LaterException">There was too much of it.</exception>
    public void Count(string uid, string place, long bytes)
    {
        if (!TryCount(uid, place, bytes))
            throw TooMuch;
    }

    /// <summary>It will be done at its time.</summary>
    /// <exception cref="LaterException">There were too many.</exception>
    public void CountTask(Caller caller) => Count(caller, OfTask);

    /// <exception cref="LaterException">There were too many.</exception>
    public void CountCommon(Caller caller, int values) => Count(caller, (long)values * OfCommonValue);

    public void CountPlay(Caller caller)
    {
        if (!_plays.Take(caller.Uid ?? "", 1))
            throw new CloudException(CloudError.PermissionDenied, "Nobody plays as many songs in a day.");
    }

    /// <summary>Somebody is the first who has nodes of their own there.</summary>
    /// <exception cref="LaterException">There were too many.</exception>
    public void CountOwnedPlace(string uid, string place) => Count(uid, place, ofAccount / MostOwnedPlaces);

    /// <summary>There is one more, and nobody had to choose a password for it. However much somebody else there writes,
    /// this is possible.</summary>
    /// <exception cref="LaterException">There were too many.</exception>
    public void CountAccount(Caller caller)
    {
        if (!caller.IsHere && !_newAccounts.Take(caller.Address, OfAccount))
            throw TooMuch;
    }

    /// <summary>False if too many were opened there.</summary>
    /// <param name="place">Empty for this process.</param>
    public bool CountTrackedLink(string place) => place.Length == 0 || _trackedLinks.Take(place, OfTrackedLink);

    /// <summary>Something small is kept of whoever connects or signs in, which nobody may be kept from. False if there
    /// was too much of it from there.</summary>
    public bool CountEntry(Caller caller) => caller.IsHere || _entries.Take(caller.Address, OfEntry);

    private bool TryCount(string who, string place, long bytes)
    {
        if (place.Length == 0)
            return true;
        // Whoever is refused here has used nothing up.
        return _accounts.HasLeft(who, bytes) && PoolOf(who, bytes).Take(place, bytes) && _accounts.Take(who, bytes);
    }

    private DailyQuota PoolOf(string who, long bytes) =>
        _accounts.TakenBy(who) + bytes <= OfLearner ? _learners : _others;
}
