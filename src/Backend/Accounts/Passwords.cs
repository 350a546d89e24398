namespace Backend;

/// <summary>Checks passwords. That is slow on purpose, so nobody waits for it; and whoever guesses waits longer and
/// longer.</summary>
internal sealed class Passwords
{
    private const int Shortest = 6;
    private const int FreeTries = 5;
    private const int LongestPause = 15 * 60;
    private const int LongestMemory = 30 * 24 * 60 * 60;

    /// <summary>Over a network. A stranger who guesses must not keep the learner out, who is elsewhere.</summary>
    private static readonly Limit OfAccount = new(50, SecondsToForget: 60);
    private static readonly Limit OfMails = new(5, SecondsToForget: 600);

    private static readonly SlowWork Work = new(Math.Max(1, Environment.ProcessorCount / 2));

    private readonly AccountStore _accounts;
    private readonly CloudStore _store;
    private readonly TimeProvider _time;

    /// <summary>A whole school may come from one address within an hour, and do so every day. Whoever signs up has
    /// asked before whether their mail address is free, and many mistype.</summary>
    private readonly Limit _ofAddress;

    public Passwords(AccountStore accounts, CloudStore store, CloudOptions options)
    {
        (_accounts, _store, _time) = (accounts, store, options.Time);
        _ofAddress = new(3 * options.ComputersOfPlace, SecondsToForget: 5);
        store.Run("""
            CREATE TABLE IF NOT EXISTS tries (uid TEXT PRIMARY KEY, count INTEGER NOT NULL, last INTEGER NOT NULL)
            WITHOUT ROWID
            """);
        store.Run("CREATE INDEX IF NOT EXISTS tries_by_time ON tries (last)");
    }

    public static CloudException WrongPassword => new(
        CloudError.WrongPassword, "The password is invalid or the user does not have a password.");

    /// <summary>Of somebody who is signed in and proves once more who they are.</summary>
    public static CloudException Mistyped => new(CloudError.WrongPassword, "The password you entered is incorrect!");

    /// <param name="address">Where the caller is, if that is not this computer.</param>
    public static Task<string> HashAsync(EmailCredential credential, string address)
    {
        Outbox.Check(credential.Email);
        return HashAsync(credential.Password, address);
    }

    public static Task<string> HashAsync(string password, string address) => password.Length < Shortest
        ? throw new CloudException(
            CloudError.WeakPassword, $"Please choose a password of at least {Shortest} characters.")
        : Work.DoAsync(address, () => Secrets.HashPassword(password));

    /// <returns>A hash to take the place of one that is outdated.</returns>
    public static async Task<string?> CheckAsync(EmailCredential credential, string? hash, string address)
    {
        if (hash is null || !await Work.DoAsync(address, () => Secrets.IsPassword(credential.Password, hash)))
            throw WrongPassword;
        return Secrets.IsOutdated(hash)
            ? await Work.DoAsync(address, () => Secrets.HashPassword(credential.Password))
            : null;
    }

    /// <summary>What the password is to be checked against. The try counts already, so that many at once don't pass
    /// either.</summary>
    /// <param name="address">Where the caller is, if that is not this computer.</param>
    /// <returns>No uid if nobody has this address: that it was tried counts all the same.</returns>
    public (string? Uid, string? Hash) Begin(EmailCredential credential, string address)
    {
        if (credential.Email.Length == 0 || credential.Password.Length == 0)
            throw new CloudException(CloudError.InvalidArgument, "Empty email or password are not allowed.");
        Outbox.Check(credential.Email);
        CountFrom(address);
        if (_accounts.UidOf(credential.Email) is not { } uid)
            return default;
        Count(address.Length > 0 ? $"{uid} {address}" : uid, new(FreeTries));
        if (address.Length > 0)
            Count(uid, OfAccount);
        return (uid, _accounts.PasswordOf(uid));
    }

    /// <summary>Whoever signs up, or asks who has, learns as much as by trying to sign in, and makes as much
    /// work.</summary>
    /// <param name="address">Where the caller is, if that is not this computer.</param>
    public void CountFrom(string address)
    {
        if (address.Length > 0)
            Count("from " + address, _ofAddress);
    }

    /// <summary>The password was right, if it is still the same.</summary>
    public string Confirm(string uid, string? hash, string? renewed)
    {
        if (_accounts.PasswordOf(uid) != hash)
            throw WrongPassword;
        if (renewed is not null)
            _accounts.SetPassword(uid, renewed);
        ForgetTries(uid);
        return uid;
    }

    /// <summary>Those from all addresses.</summary>
    public void ForgetTries(string uid) =>
        _store.Run("DELETE FROM tries WHERE uid = $1 OR uid > $2 AND uid < $3", uid, uid + " ", uid + "!");

    /// <summary>Nobody's mailbox shall be filled by somebody else. Whose it is need not be known for that.</summary>
    public void CountMail(string email) => Count("mail to " + Secrets.Digest(email.ToLowerInvariant()), OfMails);

    private void Count(string who, Limit limit)
    {
        var now = _time.GetUtcNow().ToUnixTimeSeconds();
        var (count, last) = _store.Rows(
            "SELECT count, last FROM tries WHERE uid = $1", static row => (row.GetInt64(0), row.GetInt64(1)),
            who).FirstOrDefault();
        // A clock that was set back lets nobody wait for ever.
        var since = Math.Abs(now - last);
        count = Math.Max(0, count - since / limit.SecondsToForget);
        var pause = count < limit.Free ? 0 : Math.Min(LongestPause, 30L << (int)Math.Min(count - limit.Free, 10));
        if (since < pause)
            throw new CloudException(
                CloudError.TooManyTries, "That's a lot of tries. Please wait a little, then try again.");
        _store.Run("DELETE FROM tries WHERE last < $1", now - LongestMemory);
        _store.Run(
            "INSERT INTO tries VALUES ($1, $2, $3) ON CONFLICT (uid) DO UPDATE SET count = $2, last = $3",
            who, count + 1, now);
    }

    /// <summary>How many tries cost nothing, and after how long one of them counts no more.</summary>
    private readonly record struct Limit(int Free, int SecondsToForget = int.MaxValue);
}
