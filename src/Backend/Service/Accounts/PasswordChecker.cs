using System.Diagnostics;

namespace Backend;

/// <summary>Hashes and checks passwords on pool threads, and limits how many can be tried.</summary>
internal sealed class PasswordChecker
{
    private const int MinLength = 6;
    private const int MaxPauseSeconds = 15 * 60;

    /// <summary>After this time without a further attempt, all earlier ones are forgotten.</summary>
    public const int MaxAgeSeconds = 24 * 60 * 60;

    /// <summary>The limit of attempts for one account from one device.</summary>
    private static readonly Limit DeviceLimit = new(5, SecondsToForget: MaxAgeSeconds / 5);

    /// <summary>The limit of attempts for one account from one network address, by devices on which its owner was never
    /// signed in.</summary>
    private static readonly Limit AddressLimit = new(20, SecondsToForget: 600);

    /// <summary>The limit of attempts for one account from all devices on which its owner was never signed
    /// in.</summary>
    private static readonly Limit AccountLimit = new(50, SecondsToForget: 60);
    private static readonly Limit MailLimit = new(5, SecondsToForget: 600);

    /// <summary>One queue for each cloud: work begun by a cloud that has lost its database may never end.</summary>
    private readonly CpuQueue _hashQueue = new(Math.Max(1, Environment.ProcessorCount / 2));
    private readonly AccountStore _accounts;
    private readonly Sessions _sessions;
    private readonly CloudStore _store;
    private readonly TimeProvider _time;

    /// <summary>The limit of attempts from one network address. It lets a whole school log in within an hour, with
    /// some typing errors.</summary>
    private readonly Limit _sharedAddressLimit;

    /// <summary>The limit of mails to unconfirmed email addresses that are requested from one network
    /// address.</summary>
    private readonly Limit _mailAddressLimit;

    /// <summary>How long the last check of a password took.</summary>
    private TimeSpan _lastCheckTime;

    public PasswordChecker(AccountStore accounts, Sessions sessions, CloudStore store, CloudOptions options)
    {
        (_accounts, _sessions, _store, _time) = (accounts, sessions, store, options.Time);
        _sharedAddressLimit = new(3 * options.ComputersPerAddress, SecondsToForget: 5);
        _mailAddressLimit = new(Math.Max(20, options.ComputersPerAddress / 10), SecondsToForget: 60);
        // "seconds" is the time after "last" until all attempts are forgotten.
        store.Execute("""
            CREATE TABLE IF NOT EXISTS tries (key TEXT PRIMARY KEY, seconds INTEGER NOT NULL, last INTEGER NOT NULL)
            WITHOUT ROWID
            """);
        store.Execute("CREATE INDEX IF NOT EXISTS tries_by_time ON tries (last)");
    }

    private long Now => _time.GetUtcNow().ToUnixTimeSeconds();

    public static CloudException WrongPasswordError => new(
        CloudError.WrongPassword, "The password is invalid or the user does not have a password.");

    /// <summary>The error for a signed-in user who has to enter the password again.</summary>
    public static CloudException ReauthenticationError =>
        new(CloudError.WrongPassword, "The password you entered is incorrect!");

    private static CloudException TooManyTriesError => new(
        CloudError.TooManyTries, "That's a lot of tries. Please wait a little, then try again.");

    public static void CheckStrength(string password)
    {
        if (password.Length < MinLength)
        {
            throw new CloudException(
                CloudError.WeakPassword, $"Please choose a password of at least {MinLength} characters.");
        }
    }

    /// <summary>Hashes a new password. All new accounts at one network address share a place in the queue, so that
    /// other users there don't wait for them.</summary>
    /// <exception cref="CloudException">The caller has disconnected meanwhile.</exception>
    public Task<string> HashAsync(string password, Caller caller) => _hashQueue.RunAsync(
        caller.NetworkAddress, caller.GetAccountKey(1000 * Now),
        () => caller.IsDisconnected ? throw CloudException.CreateNetworkError() : Secrets.HashPassword(password));

    /// <returns>A stronger hash to store, if the current one is outdated; otherwise null.</returns>
    public async Task<string?> CheckAsync(string password, Attempt attempt, Caller caller)
    {
        if (attempt.Hash is not { } hash)
        {
            // Take as long as a real check: the time must not tell whether the account exists.
            if (attempt.Refusal.Code == CloudError.TooManyTries)
                await Task.Delay(_lastCheckTime * (0.9 + Random.Shared.NextDouble() / 5));
            throw attempt.Refusal;
        }

        // All new accounts share one place in the queue.
        var queueKey = _accounts.Find(attempt.Uid)?.IsEstablished(1000 * Now) == true ? attempt.Uid : "new";
        var start = Stopwatch.GetTimestamp();
        var isRight = await RunQueuedAsync(() => Secrets.IsPassword(password, hash));
        _lastCheckTime = Stopwatch.GetElapsedTime(start);
        if (!isRight)
            throw attempt.Refusal;
        return Secrets.IsOutdated(hash) ? await RunQueuedAsync(() => Secrets.HashPassword(password)) : null;

        Task<T> RunQueuedAsync<T>(Func<T> work) => _hashQueue.RunAsync(caller.NetworkAddress, queueKey, work);
    }

    /// <summary>Counts an attempt, and returns the hash to check the password against. Counting first also limits
    /// simultaneous attempts.</summary>
    public Attempt BeginAttempt(EmailCredential credential, Caller caller)
    {
        if (credential.Email.Length == 0 || credential.Password.Length == 0)
            throw new CloudException(CloudError.InvalidArgument, "Empty email or password are not allowed.");
        Outbox.CheckEmailAddress(credential.Email);
        if (_accounts.FindUid(credential.Email) is not { } uid)
        {
            return new([], "", null, caller.IsLocal || TryCountAttempt((AddressKey(caller), _sharedAddressLimit))
                ? new(CloudError.NotFound, "The account you tried to log in to does not exist.")
                : TooManyTriesError);
        }

        var isKnown = caller.IsLocal || IsKnownDevice(caller, uid);
        var tries = isKnown ? [($"{uid}/{caller.DeviceToken}", DeviceLimit)] : LimitsOfUnknownDevice(caller, uid);
        if (!TryCountAttempt(tries))
            return new([], "", null, TooManyTriesError);
        // Over the limit of the network address, the right password still works. A wrong one gets the same error as for
        // an unknown account.
        var isUsedUp = !isKnown && !TryCountAttempt((AddressKey(caller), _sharedAddressLimit));
        return new(tries, uid, _accounts.FindPasswordHash(uid), isUsedUp ? TooManyTriesError : WrongPasswordError);
    }

    /// <summary>Counts a call like an attempt to sign in, because it reveals whether an email address has an
    /// account.</summary>
    /// <param name="uid">The account that the call is about; null if there is none.</param>
    public void CountAttempt(Caller caller, string? uid = null)
    {
        if (!caller.IsLocal && (uid is null || !IsKnownDevice(caller, uid)))
            CountOrThrow((AddressKey(caller), _sharedAddressLimit));
    }

    /// <summary>Completes a successful check, and returns the uid. Throws if the password was changed
    /// meanwhile.</summary>
    public string Confirm(Attempt attempt, string? newHash)
    {
        var uid = attempt.Uid;
        if (_accounts.FindPasswordHash(uid) != attempt.Hash)
            throw WrongPasswordError;
        if (newHash is not null)
            _accounts.SetPassword(uid, newHash);
        // For the other limits, uncount only this attempt: otherwise each sign-in of the owner would give a stranger
        // new attempts.
        _store.Execute("DELETE FROM tries WHERE key = $1", attempt.Tries[0].Key);
        foreach (var (key, limit) in attempt.Tries.AsSpan(1))
            _store.Execute("UPDATE tries SET seconds = seconds - $2 WHERE key = $1", key, (long)limit.SecondsToForget);
        return uid;
    }

    /// <summary>Deletes all counted attempts for an account.</summary>
    public void DeleteAttempts(string uid) =>
        // All keys that begin with the uid and a slash, since "0" follows "/".
        _store.Execute("DELETE FROM tries WHERE key >= $1 AND key < $2", uid + "/", uid + "0");

    /// <summary>Counts a use of a reset link. It may be used several times, but not thousands of times at
    /// once.</summary>
    public bool CountReset(string uid)
    {
        CountOrThrow(($"{uid}/reset", DeviceLimit));
        return true;
    }

    /// <summary>Counts a mail, so that a stranger can't fill a mailbox.</summary>
    /// <param name="isProven">Whether the account has confirmed this address.</param>
    public void CountMail(Caller caller, CodeKind kind, string email, bool isProven)
    {
        var mailbox = ("/mail to " + Secrets.Digest(email.ToLowerInvariant()), MailLimit);
        if (isProven)
            CountOrThrow(mailbox);
        else
            CountOrThrow(mailbox, ($"/{kind} from {caller.NetworkAddress}", _mailAddressLimit));
    }

    /// <summary>Returns the key of a network address in the table of attempts. It can't be the key of an account, since
    /// no uid contains a slash.</summary>
    private static string AddressKey(Caller caller) => "/from " + caller.NetworkAddress;

    private bool IsKnownDevice(Caller caller, string uid) => _sessions.WasSignedIn(caller.DeviceToken, uid);

    /// <summary>Returns the limits for a device on which the account was never signed in. A stranger who guesses can't
    /// lock the owner out for long.</summary>
    private (string Key, Limit Limit)[] LimitsOfUnknownDevice(Caller caller, string uid)
    {
        // Devices that were in use a day ago are counted separately: a stranger can invent thousands of new ones.
        var addressKey =
            $"{uid}/{caller.NetworkAddress}{(_sessions.IsEstablishedDevice(caller.DeviceToken) ? "" : " new")}";
        SecondsSinceLastAttempt(addressKey, Now, out var secondsLeft);
        // The first attempt from an address is counted separately: few strangers have thousands of addresses.
        var accountKey = secondsLeft == 0 ? $"{uid}/first" : $"{uid}/";
        return [($"{uid}/{caller.DeviceToken}", DeviceLimit), (addressKey, AddressLimit), (accountKey, AccountLimit)];
    }

    private void CountOrThrow(params ReadOnlySpan<(string Key, Limit Limit)> tries)
    {
        if (!TryCountAttempt(tries))
            throw TooManyTriesError;
    }

    /// <summary>Counts an attempt for each limit. Returns false, and counts nothing, if one of the limits is
    /// reached.</summary>
    private bool TryCountAttempt(params ReadOnlySpan<(string Key, Limit Limit)> tries)
    {
        var now = Now;
        foreach (var (key, limit) in tries)
        {
            if (SecondsSinceLastAttempt(key, now, out var secondsLeft) < limit.PauseAfter(secondsLeft))
                return false;
        }

        foreach (var (key, limit) in tries)
        {
            SecondsSinceLastAttempt(key, now, out var secondsLeft);
            _store.Execute(
                "INSERT INTO tries VALUES ($1, $2, $3) ON CONFLICT (key) DO UPDATE SET seconds = $2, last = $3",
                key, secondsLeft + limit.SecondsToForget, now);
        }

        return true;
    }

    /// <summary>Returns how many seconds ago the last attempt was.</summary>
    /// <param name="secondsLeft">The seconds until all attempts are forgotten.</param>
    private long SecondsSinceLastAttempt(string key, long now, out long secondsLeft)
    {
        var (seconds, last) = _store.Query(
            "SELECT seconds, last FROM tries WHERE key = $1", static row => (row.GetInt64(0), row.GetInt64(1)),
            key).FirstOrDefault();
        // The absolute value, in case the clock was set back.
        var since = Math.Abs(now - last);
        secondsLeft = Math.Max(0, seconds - since);
        return since;
    }

    /// <summary>A counted attempt to sign in, with what is needed to check it.</summary>
    /// <param name="Tries">The keys and limits for which the attempt was counted; the device comes first.</param>
    /// <param name="Hash">Null if there is no such account, or it has no password.</param>
    /// <param name="Refusal">The error to throw if the password is wrong.</param>
    public sealed record Attempt((string Key, Limit Limit)[] Tries, string Uid, string? Hash, CloudException Refusal);

    /// <summary>A limit of attempts: how many are free, that is without a pause between them, and after how many
    /// seconds one of them is forgotten.</summary>
    public readonly record struct Limit(int FreeAttempts, int SecondsToForget)
    {
        /// <summary>Returns how many seconds must pass between the last attempt and the next.</summary>
        /// <param name="secondsLeft">The seconds until all attempts are forgotten.</param>
        public int PauseAfter(long secondsLeft)
        {
            var count = (secondsLeft + SecondsToForget - 1) / SecondsToForget;
            // The first pause takes 30 seconds, each further one twice as long.
            return count < FreeAttempts ? 0 : Math.Min(MaxPauseSeconds, 30 << (int)Math.Min(count - FreeAttempts, 10));
        }
    }
}
