namespace Backend;

/// <summary>Limits how much each account and each network address may write in a day, so that a stranger can't fill the
/// disk. No learner comes near the limit. Most calls over it are only postponed: the device tries again
/// later.</summary>
/// <param name="bytesPerAccount">Bytes for each account, including paths and the commit log.</param>
/// <param name="bytesPerAddress">Bytes for all accounts at a network address together.</param>
internal sealed class DiskQuota(long bytesPerAccount, long bytesPerAddress, TimeProvider time)
{
    /// <summary>The bytes that an ordinary learner writes in a day at most. Accounts that write more share a separate
    /// quota at their network address, so that the other learners there aren't affected.</summary>
    private const int LearnerBytes = 3_000_000;

    /// <summary>Up to this length, calls that aren't registered as changes don't count. Longer ones usually store
    /// something.</summary>
    private const int MaxUncountedLength = 1000;

    /// <summary>The bytes that are counted for a new device or code.</summary>
    private const int EntryBytes = 1000;

    /// <summary>The bytes that are counted for a new account, even if it is never used.</summary>
    private const int AccountBytes = 1000;

    /// <summary>The bytes that are counted for a scheduled task. They are many, since a task may be long, and so may
    /// its message, which waits for months. A learner creates a few a day.</summary>
    private const int TaskBytes = 50_000;

    /// <summary>The bytes that are counted for an opened link, which is recorded even without an account.</summary>
    private const int TrackedLinkBytes = 50_000;

    /// <summary>The bytes that are counted for a value in a shared node, which is never deleted.</summary>
    private const int SharedValueBytes = 2000;

    /// <summary>How many song plays a user can count in a day.</summary>
    private const int MaxPlays = 500;

    /// <summary>How many names like "users", below which nodes have owners, an account may create in a day. They are
    /// all kept in memory, and searched whenever an account is deleted.</summary>
    private const int MaxOwnedPaths = 20;

    private readonly DailyQuota _accounts = new(bytesPerAccount, time);
    private readonly DailyQuota _learners = new(bytesPerAddress, time);
    private readonly DailyQuota _heavyUsers = new(bytesPerAddress, time);
    private readonly DailyQuota _newAccounts = new(bytesPerAddress, time);
    private readonly DailyQuota _entries = new(bytesPerAddress, time);
    private readonly DailyQuota _trackedLinks = new(bytesPerAddress, time);
    private readonly DailyQuota _plays = new(MaxPlays, time);

    /// <summary>What the running change has used of each quota; null while none is running.</summary>
    private List<(DailyQuota Quota, string Key, long Amount)>? _usedByChange;

    public static RetryLaterException ExceededError =>
        new("The number of bytes that may be written in a day is used up.");

    /// <summary>Runs a change, and refunds what it has used if it fails.</summary>
    public T RunWithRefund<T>(Func<T> change)
    {
        var usedByOuterChange = _usedByChange;
        _usedByChange = [];
        try
        {
            var result = change();
            usedByOuterChange?.AddRange(_usedByChange);
            return result;
        }
        catch
        {
            Refund();
            throw;
        }
        finally
        {
            _usedByChange = usedByOuterChange;
        }
    }

    /// <summary>Refunds what the running change has used so far.</summary>
    public void Refund()
    {
        foreach (var (quota, key, amount) in _usedByChange ?? [])
            quota.Refund(key, amount);
        _usedByChange?.Clear();
    }

    public bool HasLeft(Caller caller, long bytes)
    {
        var account = caller.Uid ?? caller.DeviceToken;
        return caller.IsLocal
            || (_accounts.HasLeft(account, bytes)
                && AddressQuotaFor(account, bytes).HasLeft(AddressKeyFor(caller), bytes));
    }

    /// <summary>Counts bytes that a device writes, or that the cloud writes on behalf of its user.</summary>
    /// <exception cref="RetryLaterException">The quota is used up.</exception>
    public void Count(Caller caller, long bytes)
    {
        // First, so that a refused write uses up nothing.
        if (!HasLeft(caller, bytes))
            throw ExceededError;
        if (caller.IsLocal)
            return;
        var account = caller.Uid ?? caller.DeviceToken;
        TryUse(AddressQuotaFor(account, bytes), AddressKeyFor(caller), bytes);
        TryUse(_accounts, account, bytes);
    }

    /// <summary>Counts a call that isn't a registered change, if it is long.</summary>
    /// <exception cref="RetryLaterException">The quota is used up.</exception>
    public void CountRead(Caller caller, CallData call)
    {
        if (call.Length > MaxUncountedLength)
            Count(caller, call.Length);
    }

    /// <summary>Counts a scheduled task.</summary>
    /// <exception cref="RetryLaterException">The quota is used up.</exception>
    public void CountTask(Caller caller) => Count(caller, TaskBytes);

    /// <summary>Counts values that a device writes to nodes which belong to everybody.</summary>
    /// <exception cref="RetryLaterException">The quota is used up.</exception>
    public void CountShared(Caller caller, int values) => Count(caller, (long)values * SharedValueBytes);

    public void CountPlay(Caller caller)
    {
        if (!TryUse(_plays, caller.Uid ?? "", 1))
        {
            throw new CloudException(
                CloudError.PermissionDenied, $"No more than {MaxPlays} song plays are counted in a day.");
        }
    }

    /// <summary>Counts a new name like "users" below which nodes have owners.</summary>
    /// <exception cref="RetryLaterException">The quota is used up.</exception>
    public void CountOwnedPath(Caller caller)
    {
        // Without a refund: the path stays in memory even if the change fails.
        var usedByChange = _usedByChange;
        _usedByChange = null;
        try
        {
            Count(caller, Math.Min(bytesPerAccount, bytesPerAddress) / MaxOwnedPaths);
        }
        finally
        {
            _usedByChange = usedByChange;
        }
    }

    public bool HasLeftForAccount(Caller caller) =>
        caller.IsLocal || _newAccounts.HasLeft(caller.NetworkAddress, AccountBytes);

    /// <summary>Counts a new account or password. They have a quota of their own, so that other writes at the address
    /// can't prevent them.</summary>
    /// <exception cref="RetryLaterException">The quota is used up.</exception>
    public void CountAccount(Caller caller)
    {
        if (!caller.IsLocal && !TryUse(_newAccounts, caller.NetworkAddress, AccountBytes))
            throw ExceededError;
    }

    /// <summary>Counts an opened link. Returns false if the quota is used up.</summary>
    /// <param name="address">The network address; empty within this process.</param>
    public bool CountTrackedLink(string address) =>
        address.Length == 0 || TryUse(_trackedLinks, address, TrackedLinkBytes);

    /// <summary>Counts a small entry that is stored when a device connects or signs in. Returns false if the quota is
    /// used up; the device may continue without the entry.</summary>
    public bool TryCountEntry(Caller caller) => caller.IsLocal || TryUse(_entries, caller.NetworkAddress, EntryBytes);

    private bool TryUse(DailyQuota quota, string key, long amount)
    {
        if (!quota.TryUse(key, amount))
            return false;
        _usedByChange?.Add((quota, key, amount));
        return true;
    }

    private DailyQuota AddressQuotaFor(string account, long bytes) =>
        _accounts.UsedBy(account) + bytes <= LearnerBytes ? _learners : _heavyUsers;

    /// <summary>Returns the key of the caller's network address. New accounts there share a separate one, since a
    /// stranger can create thousands of them.</summary>
    private string AddressKeyFor(Caller caller) => caller.NetworkAddress
        + (caller.IsEstablished(time.GetUtcNow().ToUnixTimeMilliseconds()) ? "" : " new");
}
