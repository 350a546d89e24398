namespace Backend;

/// <summary>What a code allows to whoever has it.</summary>
internal enum CodeKind
{
    /// <summary>Signs in its user, once.</summary>
    SignIn,

    /// <summary>Keeps a device signed in.</summary>
    Session,

    /// <summary>Tells a web service which user is calling.</summary>
    Identity,
    VerifyEmail,
    ChangeEmail,
    ResetPassword,

    /// <summary>Grants nothing: it only notes that the user was signed in on a device.</summary>
    Known,

    /// <summary>Grants nothing: it only notes that an account without a password is in use on a device.</summary>
    Guest,
}

/// <summary>The table of secret codes. Whoever has a code may do something on behalf of its user, until it expires. The
/// table contains only digests of the codes. The detail of a code is the device that got it or, for a code in a mail,
/// the email address.</summary>
internal sealed class CodeStore
{
    public static readonly TimeSpan SessionLifetime = TimeSpan.FromDays(3650);
    public static readonly TimeSpan KnownDeviceLifetime = TimeSpan.FromDays(365);

    /// <summary>How many codes of each kind a user may have, since they are all deleted at once with the
    /// account.</summary>
    private const int MaxCodes = 100;
    private const int MaxDevices = 1000;

    private readonly CloudStore _store;
    private readonly TimeProvider _time;

    public CodeStore(CloudStore store, TimeProvider time)
    {
        (_store, _time) = (store, time);
        store.Execute("""
            CREATE TABLE IF NOT EXISTS codes (
                code TEXT PRIMARY KEY, kind TEXT NOT NULL, uid TEXT NOT NULL, detail TEXT NOT NULL,
                expires INTEGER NOT NULL
            ) WITHOUT ROWID
            """);
        // For finding the codes of a device, deleting expired codes, and deleting the codes of an account.
        store.Execute("CREATE INDEX IF NOT EXISTS codes_by_detail ON codes (detail, kind, expires)");
        store.Execute("CREATE INDEX IF NOT EXISTS codes_by_end ON codes (expires)");
        store.Execute("CREATE INDEX IF NOT EXISTS codes_by_user ON codes (uid, kind, expires)");
    }

    private long Now => _time.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>Creates a code, stores its digest, and returns the code itself, which can't be read from the table
    /// later. If the user has too many of this kind, the oldest ones are deleted.</summary>
    public string Issue(CodeKind kind, string uid, TimeSpan lifetime, string detail = "")
    {
        var code = Secrets.Create();
        _store.ExecuteDeferred(
            "INSERT INTO codes VALUES ($1, $2, $3, $4, $5)",
            Secrets.Digest(code), kind.ToString(), uid, detail, Now + (long)lifetime.TotalSeconds);
        KeepNewest(kind, uid, kind is CodeKind.Session or CodeKind.Known ? MaxDevices : MaxCodes);
        return code;
    }

    public (string Uid, string Detail)? Find(CodeKind kind, string code) => _store.Query(
        "SELECT uid, detail FROM codes WHERE code = $1 AND kind = $2 AND expires > $3",
        static row => ((string, string)?)(row.GetString(0), row.GetString(1)),
        Secrets.Digest(code), kind.ToString(), Now).FirstOrDefault();

    /// <summary>Returns the user of the device's newest session; null if there is none.</summary>
    public string? FindLastUid(string device) => device.Length == 0 ? null : _store.QueryText(
        "SELECT uid FROM codes WHERE kind = $1 AND detail = $2 AND expires > $3 ORDER BY expires DESC LIMIT 1",
        nameof(CodeKind.Session), device, Now);

    public bool Has(CodeKind kind, string uid, string detail) => _store.QueryValue(
        "SELECT 1 FROM codes WHERE kind = $1 AND uid = $2 AND detail = $3 AND expires > $4 LIMIT 1",
        kind.ToString(), uid, detail, Now) is not null;

    /// <summary>Whether the user has a code with another detail.</summary>
    public bool HasOther(string uid, string detail) => _store.QueryValue(
        "SELECT 1 FROM codes WHERE uid = $1 AND detail <> $2 AND expires > $3 LIMIT 1", uid, detail, Now) is not null;

    /// <summary>Whether any user was signed in on a device before a time, given in Unix seconds.</summary>
    public bool WasInUse(string device, long time) => _store.QueryValue(
        """
        SELECT 1 WHERE EXISTS (SELECT 1 FROM codes WHERE detail = $1 AND kind = $2 AND expires < $3)
            OR EXISTS (SELECT 1 FROM codes WHERE detail = $1 AND kind = $4 AND expires < $5)
        """,
        device, nameof(CodeKind.Session), time + (long)SessionLifetime.TotalSeconds,
        nameof(CodeKind.Known), time + (long)KnownDeviceLifetime.TotalSeconds) is not null;

    /// <summary>Deletes a code, and returns what it stood for; null if it was wrong or had expired.</summary>
    public (string Uid, string Detail)? Consume(CodeKind kind, string code)
    {
        var found = Find(kind, code);
        _store.Execute("DELETE FROM codes WHERE code = $1 AND kind = $2", Secrets.Digest(code), kind.ToString());
        return found;
    }

    /// <summary>Deletes a user's oldest codes of a kind, so that the given number is left. A few more may be left if
    /// some expire in the same second.</summary>
    public void KeepNewest(CodeKind kind, string uid, int max) => _store.Execute(
        """
        DELETE FROM codes WHERE uid = $1 AND kind = $2 AND expires <
            (SELECT expires FROM codes WHERE uid = $1 AND kind = $2 ORDER BY expires DESC LIMIT 1 OFFSET $3 + 0)
        """,
        uid, kind.ToString(), (long)max - 1);

    public void DeleteAll(string uid) => _store.Execute("DELETE FROM codes WHERE uid = $1", uid);

    /// <summary>Deletes all codes of a user, but remembers the devices on which the user was signed in.</summary>
    public void RevokeAll(string uid)
    {
        _store.Execute(
            "UPDATE codes SET kind = $2, expires = $3 WHERE uid = $1 AND kind = $4",
            uid, nameof(CodeKind.Known), Now + (long)KnownDeviceLifetime.TotalSeconds, nameof(CodeKind.Session));
        _store.Execute("DELETE FROM codes WHERE uid = $1 AND kind <> $2", uid, nameof(CodeKind.Known));
    }

    /// <summary>Deletes the codes with which a device can open an account.</summary>
    public void RevokeDevice(string uid, string device) => _store.Execute(
        "DELETE FROM codes WHERE uid = $1 AND detail = $2 AND kind <> $3", uid, device, nameof(CodeKind.Known));
}
