namespace Backend;

/// Checks passwords. That is slow on purpose, so nobody waits for it; and whoever guesses waits longer and longer.
internal sealed class Passwords
{
    private const int Shortest = 6;
    private const int FreeTries = 5;
    private const int LongestPause = 15 * 60;

    private readonly AccountStore _accounts;
    private readonly CloudFile _file;
    private readonly TimeProvider _time;

    public Passwords(AccountStore accounts, CloudFile file, TimeProvider time)
    {
        (_accounts, _file, _time) = (accounts, file, time);
        file.Run("""
            CREATE TABLE IF NOT EXISTS tries (uid TEXT PRIMARY KEY, count INTEGER NOT NULL, last INTEGER NOT NULL)
            WITHOUT ROWID
            """);
    }

    public static CloudException WrongPassword => new(
        CloudError.WrongPassword, "The password is invalid or the user does not have a password.");

    /// Of somebody who is signed in and proves once more who they are.
    public static CloudException Mistyped => new(CloudError.WrongPassword, "The password you entered is incorrect!");

    public static Task<string> HashAsync(EmailCredential credential)
    {
        Outbox.Check(credential.Email);
        return HashAsync(credential.Password);
    }

    public static Task<string> HashAsync(string password) => password.Length < Shortest
        ? throw new CloudException(
            CloudError.WeakPassword, $"Please choose a password of at least {Shortest} characters.")
        : Task.Run(() => Secrets.HashPassword(password));

    public static async Task CheckAsync(EmailCredential credential, string? hash)
    {
        if (hash is null || !await Task.Run(() => Secrets.IsPassword(credential.Password, hash)))
            throw WrongPassword;
    }

    /// What the password is to be checked against. The try counts already, so that many at once don't pass either.
    public (string Uid, string? Hash) Begin(EmailCredential credential)
    {
        if (credential.Email.Length == 0 || credential.Password.Length == 0)
            throw new CloudException(CloudError.InvalidArgument, "Empty email or password are not allowed.");
        Outbox.Check(credential.Email);
        var uid = _accounts.UidOf(credential.Email) ?? throw new CloudException(
            CloudError.NotFound, "The account you tried to log in to does not exist.");
        var now = _time.GetUtcNow().ToUnixTimeSeconds();
        var (count, last) = _file.Rows(
            "SELECT count, last FROM tries WHERE uid = $1", static row => (row.GetInt64(0), row.GetInt64(1)),
            uid).FirstOrDefault();
        var pause = count < FreeTries ? 0 : Math.Min(LongestPause, 30L << (int)Math.Min(count - FreeTries, 10));
        // A clock that was set back lets nobody wait for ever.
        if (Math.Abs(now - last) < pause)
            throw new CloudException(
                CloudError.TooManyTries, "That's a lot of tries. Please wait a little, then try again.");
        _file.Run(
            "INSERT INTO tries VALUES ($1, 1, $2) ON CONFLICT (uid) DO UPDATE SET count = count + 1, last = $2",
            uid, now);
        return (uid, _accounts.PasswordOf(uid));
    }

    /// The password was right, if it is still the same.
    public string Confirm(string uid, string? hash)
    {
        if (_accounts.PasswordOf(uid) != hash)
            throw WrongPassword;
        ForgetTries(uid);
        return uid;
    }

    public void ForgetTries(string uid) => _file.Run("DELETE FROM tries WHERE uid = $1", uid);
}
