using System.Diagnostics;

namespace Backend;

/// <summary>Knows which user is signed in on each connected device, and handles session codes.</summary>
internal sealed class Sessions
{
    /// <summary>How many devices are checked at once after a change. The others are checked in later jobs of the
    /// cloud's thread.</summary>
    private const int MaxCheckedAtOnce = 10;

    private const int SecondsOfDay = 24 * 60 * 60;

    /// <summary>How many sessions an account keeps once its network address has used up its disk quota.</summary>
    private const int MaxSessionsOverQuota = 100;

    private static readonly TimeSpan MaxBatchTime = TimeSpan.FromMilliseconds(5);

    private readonly CloudCore _cloud;
    private readonly AccountStore _accounts;
    private readonly CodeStore _codes;
    private readonly MailboxStore _mailboxes;
    private readonly HashSet<Caller> _callersToCheck = [];

    public Sessions(CloudCore cloud, AccountStore accounts, CodeStore codes, MailboxStore mailboxes)
    {
        (_cloud, _accounts, _codes, _mailboxes) = (cloud, accounts, codes, mailboxes);
        cloud.Calls.Add("greet", Greet);
        cloud.Calls.Add(nameof(Accounts.SignOutAsync), SignOut);
    }

    private long Now => _cloud.Now;

    /// <summary>Checks the devices of accounts that have changed, or whose sessions have ended.</summary>
    public void OnAccountsChanged(IReadOnlyList<NodeWrite> accounts)
    {
        Recheck([.. _cloud.Callers.Where(c => accounts.Any(a => a.Path[0] == c.Uid))]);
    }

    public void OnCommitsMissed()
    {
        Recheck([.. _cloud.Callers]);
    }

    /// <param name="findUid">Returns the account's uid, inside the commit, or throws.</param>
    public SortedDictionary<string, object> SignIn(Caller caller, Func<string> findUid)
    {
        Commit(caller, () =>
        {
            var uid = findUid();
            _accounts.SetSignedIn(uid, Now);
            var user = _accounts.Find(uid) ?? throw AccountService.NoSuchUserError;
            if ((caller.Uid ?? FindLastUid(caller)) is { } other && other != uid)
                RemoveDevice(caller, other);
            _mailboxes.Add(uid, caller.Outbox, Now);
            RenewSessionCode(caller, uid);
            caller.User = user;
            NoteGuest(caller);
            return user;
        });
        RecheckListeners(caller);
        return ToAnswer(caller);
    }

    /// <summary>Commits a change of the caller's user. If it fails or the device has disconnected, the user stays the
    /// same.</summary>
    public void Commit<T>(Caller caller, Func<T> change)
    {
        if (caller.IsDisconnected || caller.MustRetry)
            throw CloudException.CreateNetworkError();
        var before = (caller.User, caller.SessionCode);
        try
        {
            _cloud.Commit(change);
        }
        catch
        {
            (caller.User, caller.SessionCode) = before;
            throw;
        }
    }

    /// <summary>Replaces the caller's session code.</summary>
    public void RenewSessionCode(Caller caller, string uid)
    {
        if (caller.SessionCode.Length > 0)
            _codes.Consume(CodeKind.Session, caller.SessionCode);
        caller.SessionCode = _codes.Issue(CodeKind.Session, uid, CodeStore.SessionLifetime, caller.DeviceToken);
        if (!_cloud.DiskQuota.TryCountEntry(caller))
            _codes.KeepNewest(CodeKind.Session, uid, MaxSessionsOverQuota);
    }

    /// <summary>Returns the uid of the user who signed in last on this device and hasn't signed out, even if the device
    /// has lost its session code; null if there is none.</summary>
    public string? FindLastUid(Caller caller) => _codes.FindLastUid(caller.DeviceToken);

    /// <summary>Whether a user is signed in on a device, connected or not.</summary>
    public bool IsSignedIn(string device, string uid) => _codes.Has(CodeKind.Session, uid, device);

    /// <summary>Whether a user is or was signed in on a device.</summary>
    public bool WasSignedIn(string device, string uid) =>
        device.Length > 0 && (IsSignedIn(device, uid) || _codes.Has(CodeKind.Known, uid, device));

    /// <summary>Whether any user was signed in on a device more than a day ago.</summary>
    public bool IsEstablishedDevice(string device) =>
        device.Length > 0 && _codes.WasInUse(device, Now / 1000 - SecondsOfDay);

    /// <summary>Signs the caller out on this connection. The session code must have been deleted already.</summary>
    public void SignOutCaller(Caller caller)
    {
        caller.SessionCode = "";
        SetUser(caller, null);
    }

    /// <summary>Creates the answer to a sign-in: the user, and the session code that the device stores.</summary>
    public static SortedDictionary<string, object> ToAnswer(Caller caller) =>
        CallData.CreateMap(("user", caller.User?.ToData()), ("session", caller.SessionCode));

    /// <summary>Handles the first call of a connection: identifies the device, and finds its user by the session
    /// code.</summary>
    private object? Greet(Caller caller, CallData call)
    {
        caller.DeviceToken = Secrets.Digest(call.GetText("secret"));
        caller.JournalId = Secrets.Digest(call.GetText("journal"));
        var session = call.GetText("session");
        caller.User = FindUser(session);
        // An unknown code isn't kept: it may be a text of any length.
        caller.SessionCode = caller.User is null ? "" : session;
        // Write last: that fails on a full disk, and without a user the device's changes would be refused and lost.
        _cloud.Messages.Register(caller);
        // The device's folder may have moved since the last start.
        if (caller.Uid is { } uid)
            _mailboxes.Add(uid, caller.Outbox, Now);
        NoteGuest(caller);
        return caller.User?.ToData();
    }

    /// <summary>Notes that a device uses an account without a password. A device and its copies on other computers
    /// share a session, which ends as soon as one of them leaves the account. This note tells that the others still use
    /// it.</summary>
    private void NoteGuest(Caller caller)
    {
        if (caller.User is { HasPassword: false } guest
            && !_codes.Has(CodeKind.Guest, guest.Uid, caller.DeviceToken) && _cloud.DiskQuota.TryCountEntry(caller))
        {
            _codes.Issue(CodeKind.Guest, guest.Uid, CodeStore.SessionLifetime, caller.DeviceToken);
        }
    }

    /// <summary>Signs out the user of a session code, or the device's last user if it has lost the newest code. A
    /// repeated call does nothing, since another user may be signed in by now.</summary>
    private object? SignOut(Caller caller, CallData call)
    {
        var session = call.GetText("session");
        _cloud.Commit(() =>
        {
            // Record only calls that sign somebody out, or a stranger without an account could fill the table.
            if ((_codes.Find(CodeKind.Session, session)?.Uid ?? FindLastUid(caller)) is { } uid
                && _cloud.CompletedCalls.TryAdd(caller, call))
            {
                _codes.Consume(CodeKind.Session, session);
                RemoveDevice(caller, uid);
            }

            return true;
        });
        if (caller.SessionCode == session)
            SignOutCaller(caller);
        return null;
    }

    /// <summary>Deletes everything with which a device can open a user's account.</summary>
    private void RemoveDevice(Caller caller, string uid)
    {
        _accounts.ClearDeviceSecret(uid);
        _mailboxes.Remove(uid, caller.Outbox);
        _codes.RevokeDevice(uid, caller.DeviceToken);
        // Keep an earlier entry: it tells how long the device has been in use.
        if (!caller.IsLocal && _accounts.FindPasswordHash(uid) is not null
            && !_codes.Has(CodeKind.Known, uid, caller.DeviceToken) && _cloud.DiskQuota.TryCountEntry(caller))
        {
            _codes.Issue(CodeKind.Known, uid, CodeStore.KnownDeviceLifetime, caller.DeviceToken);
        }
    }

    /// <summary>Checks some of the devices at once, and the others in later jobs of the cloud's thread, since an
    /// account may be open on thousands of devices.</summary>
    private void Recheck(List<Caller> callers)
    {
        callers[..Math.Min(callers.Count, MaxCheckedAtOnce)].ForEach(Recheck);
        var isScheduled = _callersToCheck.Count > 0;
        _callersToCheck.UnionWith(callers.Skip(MaxCheckedAtOnce));
        if (_callersToCheck.Count > 0 && !isScheduled)
            _cloud.Post(RecheckNext);
    }

    private void RecheckNext()
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            while (_callersToCheck.Count > 0 && Stopwatch.GetElapsedTime(start) < MaxBatchTime)
            {
                var caller = _callersToCheck.First();
                _callersToCheck.Remove(caller);
                Recheck(caller);
            }
        }
        catch
        {
            _callersToCheck.Clear();
            _cloud.RetryNotificationsSoon();
            throw;
        }

        if (_callersToCheck.Count > 0)
            _cloud.Post(RecheckNext);
    }

    /// <summary>Reads a device's user again, and tells the device if it has changed. Ignores a change of only the last
    /// sign-in time.</summary>
    private void Recheck(Caller caller)
    {
        if (caller.User is not { } user)
            return;
        var newUser = FindUser(caller.SessionCode);
        if (newUser?.Uid == user.Uid && newUser with { LastSignInMilliseconds = user.LastSignInMilliseconds } == user)
            return;
        SetUser(caller, newUser);
        caller.Send(Notifications.User, newUser?.ToData());
    }

    private void SetUser(Caller caller, CloudUser? user)
    {
        caller.User = user;
        RecheckListeners(caller);
    }

    /// <summary>Ends the device's subscriptions to nodes that its new user may not read.</summary>
    private void RecheckListeners(Caller caller)
    {
        _cloud.Database.RecheckAccess(caller);
        _cloud.Workflows.RecheckAccess(caller);
    }

    public CloudUser? FindUser(string session) =>
        session.Length > 0 && _codes.Find(CodeKind.Session, session) is { } code ? _accounts.Find(code.Uid) : null;
}
