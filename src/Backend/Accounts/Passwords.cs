using System.Diagnostics;

namespace Backend;

/// <summary>Checks passwords. That is slow on purpose, so nobody waits for it; and whoever guesses waits longer and
/// longer.</summary>
internal sealed class Passwords
{
    private const int Shortest = 6;
    private const int LongestPause = 15 * 60;
    private const int LongestMemory = 24 * 60 * 60;

    /// <summary>Of one account, on each device. All are forgotten after a day.</summary>
    private static readonly Limit OfGuesses = new(5, SecondsToForget: LongestMemory / 5);

    /// <summary>Of one account, on all devices of a place where its owner has never been signed in.</summary>
    private static readonly Limit OfPlace = new(20, SecondsToForget: 600);

    /// <summary>The same from everywhere.</summary>
    private static readonly Limit OfAccount = new(50, SecondsToForget: 60);
    private static readonly Limit OfMails = new(5, SecondsToForget: 600);

    /// <summary>Each cloud has its own: of one that has lost its database, what was begun never ends.</summary>
    private readonly SlowWork _work = new(Math.Max(1, Environment.ProcessorCount / 2));
    private readonly AccountStore _accounts;
    private readonly Sessions _sessions;
    private readonly CloudStore _store;
    private readonly TimeProvider _time;

    /// <summary>A whole school may come from one address within an hour, and do so every day. Whoever signs up has
    /// asked before whether their mail address is free, and many mistype.</summary>
    private readonly Limit _ofAddress;

    /// <summary>In the name of whoever runs the cloud, to anybody. Few learners ask for any.</summary>
    private readonly Limit _ofMailsFromAddress;

    /// <summary>How long it took to look at a password the last time.</summary>
    private TimeSpan _ofCheck;

    public Passwords(AccountStore accounts, Sessions sessions, CloudStore store, CloudOptions options)
    {
        (_accounts, _sessions, _store, _time) = (accounts, sessions, store, options.Time);
        _ofAddress = new(3 * options.ComputersOfPlace, SecondsToForget: 5);
        _ofMailsFromAddress = new(Math.Max(20, options.ComputersOfPlace / 10), SecondsToForget: 60);
        store.Run("""
            CREATE TABLE IF NOT EXISTS tries (uid TEXT PRIMARY KEY, count INTEGER NOT NULL, last INTEGER NOT NULL)
            WITHOUT ROWID
            """);
        store.Run("CREATE INDEX IF NOT EXISTS tries_by_time ON tries (last)");
    }

    private long Now => _time.GetUtcNow().ToUnixTimeSeconds();

    public static CloudException WrongPassword => new(
        CloudError.WrongPassword, "The password is invalid or the user does not have a password.");

    /// <summary>Of somebody who is signed in and proves once more who they are.</summary>
    public static CloudException Mistyped => new(CloudError.WrongPassword, "The password you entered is incorrect!");

    private static CloudException TooManyTries => new(
        CloudError.TooManyTries, "That's a lot of tries. Please wait a little, then try again.");

    public static void CheckStrength(string password)
    {
        if (password.Length < Shortest)
            throw new CloudException(
                CloudError.WeakPassword, $"Please choose a password of at least {Shortest} characters.");
    }

    /// <summary>For whoever chooses a new one. All of these together wait as one, so nobody who logs in waits for
    /// them.</summary>
    public Task<string> HashAsync(string password, Caller caller)
    {
        CheckStrength(password);
        return _work.DoAsync(caller.Address, "", () => Secrets.HashPassword(password));
    }

    /// <returns>A hash to take the place of one that is outdated.</returns>
    public async Task<string?> CheckAsync(string password, Attempt attempt, Caller caller)
    {
        if (attempt.Hash is not { } hash)
        {
            // Else the time would tell whether there is such an account. No two checks take the same.
            if (attempt.Refusal.Code == CloudError.TooManyTries)
                await Task.Delay(_ofCheck * (0.9 + Random.Shared.NextDouble() / 5));
            throw attempt.Refusal;
        }

        // All accounts that are new have their turns together.
        var who = _accounts.Find(attempt.Uid)?.IsKnown(1000 * Now) == true ? attempt.Uid : "new";
        var start = Stopwatch.GetTimestamp();
        var isRight = await DoAsync(() => Secrets.IsPassword(password, hash));
        _ofCheck = Stopwatch.GetElapsedTime(start);
        if (!isRight)
            throw attempt.Refusal;
        return Secrets.IsOutdated(hash) ? await DoAsync(() => Secrets.HashPassword(password)) : null;

        Task<T> DoAsync<T>(Func<T> work) => _work.DoAsync(caller.Address, who, work);
    }

    /// <summary>What the password is to be checked against. The try counts already, so that many at once don't pass
    /// either. That nobody has this address counts as well.</summary>
    public Attempt Begin(EmailCredential credential, Caller caller)
    {
        if (credential.Email.Length == 0 || credential.Password.Length == 0)
            throw new CloudException(CloudError.InvalidArgument, "Empty email or password are not allowed.");
        Outbox.Check(credential.Email);
        if (_accounts.UidOf(credential.Email) is not { } uid)
            return new([], "", null, caller.IsHere || TryCount((FromAddress(caller), _ofAddress))
                ? new(CloudError.NotFound, "The account you tried to log in to does not exist.")
                : TooManyTries);

        var isKnown = caller.IsHere || IsKnown(caller, uid);
        var tries = isKnown ? [($"{uid}/{caller.Token}", OfGuesses)] : TriesOfStranger(caller, uid);
        if (!TryCount(tries))
            return new([], "", null, TooManyTries);
        // Whoever has used up what all have there keeps nobody out. But nobody learns then who has an account.
        var isUsedUp = !isKnown && !TryCount((FromAddress(caller), _ofAddress));
        return new(tries, uid, _accounts.PasswordOf(uid), isUsedUp ? TooManyTries : WrongPassword);
    }

    /// <summary>Whoever signs up, or asks who has, learns as much as by trying to sign in, and makes as much
    /// work.</summary>
    /// <param name="uid">Whom they ask about; none if that is nobody.</param>
    public void CountFrom(Caller caller, string? uid = null)
    {
        if (!caller.IsHere && (uid is null || !IsKnown(caller, uid)))
            Count((FromAddress(caller), _ofAddress));
    }

    /// <summary>The password was right, if it is still the same.</summary>
    public string Confirm(Attempt attempt, string? renewed)
    {
        var uid = attempt.Uid;
        if (_accounts.PasswordOf(uid) != attempt.Hash)
            throw WrongPassword;
        if (renewed is not null)
            _accounts.SetPassword(uid, renewed);
        // Those of others still count: a learner who logs in every day would give them new ones each time.
        _store.Run("DELETE FROM tries WHERE uid = $1", attempt.Tries[0].Who);
        foreach (var (who, limit) in attempt.Tries.AsSpan(1))
            _store.Run("UPDATE tries SET count = count - $2 WHERE uid = $1", who, (long)limit.SecondsToForget);
        return uid;
    }

    /// <summary>Those from all places and devices.</summary>
    public void ForgetTries(string uid) =>
        _store.Run("DELETE FROM tries WHERE uid >= $1 AND uid < $2", uid + "/", uid + "0");

    /// <summary>Somebody has the link to a new password. They may choose it several times, but not thousands of them at
    /// once.</summary>
    public bool CountReset(string uid)
    {
        Count(($"{uid}/reset", OfGuesses));
        return true;
    }

    /// <summary>Nobody's mailbox shall be filled by somebody else. Whose it is need not be known for that.</summary>
    /// <param name="isProven">Somebody has opened a link there before, so it is no stranger's.</param>
    public void CountMail(Caller caller, CodeKind kind, string email, bool isProven)
    {
        var mailbox = ("/mail to " + Secrets.Digest(email.ToLowerInvariant()), OfMails);
        if (isProven)
            Count(mailbox);
        else
            Count(mailbox, ($"/{kind} from {caller.Address}", _ofMailsFromAddress));
    }

    /// <summary>No uid begins like these names: a slash can't be in any.</summary>
    private static string FromAddress(Caller caller) => "/from " + caller.Address;

    private bool IsKnown(Caller caller, string uid) => _sessions.WasOn(caller.Token, uid);

    /// <summary>Somebody who may be the account's owner, but has never been signed in on this device. Whoever guesses
    /// must not keep the owner out for long.</summary>
    private (string Who, Limit Limit)[] TriesOfStranger(Caller caller, string uid)
    {
        // Anybody can make up thousands of devices, but not a day ago.
        var place = $"{uid}/{caller.Address}{(_sessions.IsInUse(caller.Token) ? "" : " new")}";
        SecondsSince(place, Now, out var left);
        // Nor does anybody have thousands of places, of which each has its first try.
        var everywhere = left == 0 ? $"{uid}/first" : $"{uid}/";
        return [($"{uid}/{caller.Token}", OfGuesses), (place, OfPlace), (everywhere, OfAccount)];
    }

    private void Count(params ReadOnlySpan<(string Who, Limit Limit)> tries)
    {
        if (!TryCount(tries))
            throw TooManyTries;
    }

    /// <summary>All of them, or none if there were too many of one.</summary>
    private bool TryCount(params ReadOnlySpan<(string Who, Limit Limit)> tries)
    {
        var now = Now;
        foreach (var (who, limit) in tries)
            if (SecondsSince(who, now, out var left) < limit.PauseAfter(left))
                return false;
        _store.Run("DELETE FROM tries WHERE last < $1", now - LongestMemory);
        foreach (var (who, limit) in tries)
        {
            SecondsSince(who, now, out var left);
            _store.Run(
                "INSERT INTO tries VALUES ($1, $2, $3) ON CONFLICT (uid) DO UPDATE SET count = $2, last = $3",
                who, left + limit.SecondsToForget, now);
        }

        return true;
    }

    /// <summary>The last try.</summary>
    /// <param name="left">Until all are forgotten.</param>
    private long SecondsSince(string who, long now, out long left)
    {
        var (count, last) = _store.Rows(
            "SELECT count, last FROM tries WHERE uid = $1", static row => (row.GetInt64(0), row.GetInt64(1)),
            who).FirstOrDefault();
        // A clock that was set back lets nobody wait for ever.
        var since = Math.Abs(now - last);
        left = Math.Max(0, count - since);
        return since;
    }

    /// <param name="Tries">As which it counts, first those on the device.</param>
    /// <param name="Hash">None if the account has no password.</param>
    /// <param name="Refusal">What whoever has a wrong one is told.</param>
    public sealed record Attempt((string Who, Limit Limit)[] Tries, string Uid, string? Hash, CloudException Refusal);

    /// <summary>How many tries cost nothing, and after how long one of them counts no more.</summary>
    public readonly record struct Limit(int Free, int SecondsToForget)
    {
        /// <param name="left">Seconds until all are forgotten.</param>
        public int PauseAfter(long left)
        {
            var count = (left + SecondsToForget - 1) / SecondsToForget;
            return count < Free ? 0 : Math.Min(LongestPause, 30 << (int)Math.Min(count - Free, 10));
        }
    }
}
