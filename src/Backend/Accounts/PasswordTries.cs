namespace Backend;

/// Whoever guesses at a password waits longer and longer.
internal sealed class PasswordTries
{
    private const int Free = 5;
    private const int LongestPause = 15 * 60;

    private readonly CloudFile _file;
    private readonly TimeProvider _time;

    public PasswordTries(CloudFile file, TimeProvider time)
    {
        (_file, _time) = (file, time);
        file.Run("""
            CREATE TABLE IF NOT EXISTS tries (uid TEXT PRIMARY KEY, count INTEGER NOT NULL, last INTEGER NOT NULL)
            WITHOUT ROWID
            """);
    }

    /// Counts before the password is checked, so that many tries at once don't pass either.
    public void Begin(string uid)
    {
        var now = _time.GetUtcNow().ToUnixTimeSeconds();
        var (count, last) = _file.Rows(
            "SELECT count, last FROM tries WHERE uid = $1", static row => (row.GetInt64(0), row.GetInt64(1)),
            uid).FirstOrDefault();
        var pause = count < Free ? 0 : Math.Min(LongestPause, 30L << (int)Math.Min(count - Free, 10));
        // A clock that was set back lets nobody wait for ever.
        if (Math.Abs(now - last) < pause)
            throw new CloudException(
                CloudError.TooManyTries, "That's a lot of tries. Please wait a little, then try again.");
        _file.Run(
            "INSERT INTO tries VALUES ($1, 1, $2) ON CONFLICT (uid) DO UPDATE SET count = count + 1, last = $2",
            uid, now);
    }

    public void Forget(string uid) => _file.Run("DELETE FROM tries WHERE uid = $1", uid);
}
