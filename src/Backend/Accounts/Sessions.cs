using System.Diagnostics;

namespace Backend;

/// <summary>Whom each connected device stands for, and what keeps it so.</summary>
internal sealed class Sessions
{
    /// <summary>Devices of an ordinary account.</summary>
    private const int Few = 10;

    private const int SecondsOfDay = 24 * 60 * 60;

    /// <summary>An account's sessions, once its address has begun so many that they would fill the disk.</summary>
    private const int MaxOfBusyAddress = 100;

    private static readonly TimeSpan Longest = TimeSpan.FromMilliseconds(5);

    private readonly CloudCore _cloud;
    private readonly AccountStore _accounts;
    private readonly CodeStore _codes;
    private readonly Mailboxes _mailboxes;
    private readonly HashSet<Caller> _toCheck = [];

    public Sessions(CloudCore cloud, AccountStore accounts, CodeStore codes, Mailboxes mailboxes)
    {
        (_cloud, _accounts, _codes, _mailboxes) = (cloud, accounts, codes, mailboxes);
        cloud.Add("greet", Greet);
        cloud.Add(nameof(Accounts.SignOutAsync), SignOut);
    }

    private long Now => _cloud.Now;

    /// <summary>These accounts have changed, or their sessions have ended.</summary>
    public void Hear(IReadOnlyList<NodeWrite> accounts)
    {
        CheckAnew([.. _cloud.Callers.Where(c => accounts.Any(a => a.Path[0] == c.Uid))]);
    }

    public void HearAnew()
    {
        CheckAnew([.. _cloud.Callers]);
    }

    /// <param name="findUid">Gives the account inside the commit, or throws.</param>
    public SortedDictionary<string, object> SignIn(Caller caller, Func<string> findUid)
    {
        Commit(caller, () =>
        {
            var uid = findUid();
            _accounts.SetSignedIn(uid, Now);
            var user = _accounts.Find(uid) ?? throw AccountService.NoSuchUser;
            if ((caller.Uid ?? LastUidOn(caller)) is { } other && other != uid)
                LetGo(caller, other);
            _mailboxes.Add(uid, caller.Outbox, Now);
            Renew(caller, uid);
            return caller.User = user;
        });
        CheckListeners(caller);
        return Signed(caller);
    }

    /// <summary>Makes a change of who the caller is. If it fails, they stay who they were; also if their device has
    /// gone, for it may be back already and go on as before.</summary>
    public void Commit<T>(Caller caller, Func<T> change)
    {
        if (caller.HasLeft || caller.HasToWait)
            throw CallQueue.NoNetwork();
        var before = (caller.User, caller.Session);
        try
        {
            _cloud.Commit(change);
        }
        catch
        {
            (caller.User, caller.Session) = before;
            throw;
        }
    }

    /// <summary>A new code keeps this user signed in; the one before works no more.</summary>
    public void Renew(Caller caller, string uid)
    {
        if (caller.Session.Length > 0)
            _codes.Take(CodeKind.Session, caller.Session);
        caller.Session = _codes.Issue(CodeKind.Session, uid, CodeStore.LongestSession, caller.Token);
        if (!_cloud.DiskQuota.CountEntry(caller))
            _codes.KeepNewest(CodeKind.Session, uid, MaxOfBusyAddress);
    }

    /// <summary>Whoever was signed in on this device last and hasn't left it, even if the device no longer has the
    /// code.</summary>
    public string? LastUidOn(Caller caller) => _codes.LastUidWith(CodeKind.Session, caller.Token);

    /// <summary>Whether this user has signed in on a device and hasn't left it.</summary>
    public bool IsOn(string device, string uid) => _codes.Has(CodeKind.Session, uid, device);

    /// <summary>Whether this user was ever signed in there.</summary>
    public bool WasOn(string device, string uid) =>
        device.Length > 0 && (IsOn(device, uid) || _codes.Has(CodeKind.Known, uid, device));

    /// <summary>Whether somebody was signed in there a day ago, whoever that was.</summary>
    public bool IsInUse(string device) => device.Length > 0 && _codes.WasInUse(device, Now / 1000 - SecondsOfDay);

    public void End(Caller caller)
    {
        caller.Session = "";
        Become(caller, null);
    }

    /// <summary>What the device keeps of it.</summary>
    public static SortedDictionary<string, object> Signed(Caller caller) =>
        CallData.Of(("user", caller.User?.ToData()), ("session", caller.Session));

    /// <summary>A device has connected, and shows what has kept its user signed in.</summary>
    private object? Greet(Caller caller, CallData call)
    {
        caller.Token = Secrets.Digest(call.Text("secret"));
        caller.Journal = Secrets.Digest(call.Text("journal"));
        _cloud.Messages.Enter(caller);
        var session = call.Text("session");
        caller.User = UserOf(session);
        // One that stands for nobody may be any text, which would be kept as long as the connection.
        caller.Session = caller.User is null ? "" : session;
        // The device's folder may have moved since the last start.
        if (caller.Uid is { } uid)
            _mailboxes.Add(uid, caller.Outbox, Now);
        return caller.User?.ToData();
    }

    /// <summary>The session says whose device it was: it may have connected again since. Where the device has lost the
    /// newest code, the cloud knows who is leaving. If it is asked again, somebody else may be there already.</summary>
    private object? SignOut(Caller caller, CallData call)
    {
        var session = call.Text("session");
        _cloud.Commit(() =>
        {
            if (_cloud.IsFirst(caller, call) &&
                (_codes.Take(CodeKind.Session, session)?.Uid ?? LastUidOn(caller)) is { } uid)
                LetGo(caller, uid);
            return true;
        });
        if (caller.Session == session)
            End(caller);
        return null;
    }

    /// <summary>This device no longer stands for the user.</summary>
    private void LetGo(Caller caller, string uid)
    {
        _accounts.ReleaseDevice(uid);
        _mailboxes.Remove(uid, caller.Outbox);
        _codes.EndAll(uid, caller.Token);
        // The first time counts: it tells how long the device has been in use.
        if (!caller.IsHere && _accounts.PasswordOf(uid) is not null && !_codes.Has(CodeKind.Known, uid, caller.Token)
            && _cloud.DiskQuota.CountEntry(caller))
            _codes.Issue(CodeKind.Known, uid, CodeStore.LongestKnown, caller.Token);
    }

    /// <summary>One account may be open on thousands of devices: others are answered in between.</summary>
    private void CheckAnew(List<Caller> callers)
    {
        callers[..Math.Min(callers.Count, Few)].ForEach(CheckAnew);
        var isComing = _toCheck.Count > 0;
        _toCheck.UnionWith(callers.Skip(Few));
        if (_toCheck.Count > 0 && !isComing)
            _cloud.Do(CheckSome);
    }

    private void CheckSome()
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            while (_toCheck.Count > 0 && Stopwatch.GetElapsedTime(start) < Longest)
            {
                var caller = _toCheck.First();
                _toCheck.Remove(caller);
                CheckAnew(caller);
            }
        }
        catch
        {
            _toCheck.Clear();
            _cloud.HearAgain();
            throw;
        }

        if (_toCheck.Count > 0)
            _cloud.Do(CheckSome);
    }

    /// <summary>Another device may have changed or deleted the account, or ended this session with a new password. That
    /// it has signed in there concerns nobody here.</summary>
    private void CheckAnew(Caller caller)
    {
        if (caller.User is not { } user)
            return;
        var now = UserOf(caller.Session);
        if (now?.Uid == user.Uid && now with { LastSignInMilliseconds = user.LastSignInMilliseconds } == user)
            return;
        Become(caller, now);
        caller.Tell(Accounts.UserChanged, now?.ToData());
    }

    private void Become(Caller caller, CloudUser? user)
    {
        caller.User = user;
        CheckListeners(caller);
    }

    /// <summary>Who listens to what this user may not read hears so.</summary>
    private void CheckListeners(Caller caller)
    {
        _cloud.Database.CheckAnew(caller);
        _cloud.Workflows.CheckAnew(caller);
    }

    public CloudUser? UserOf(string session) =>
        session.Length > 0 && _codes.Find(CodeKind.Session, session) is { } known ? _accounts.Find(known.Uid) : null;
}
