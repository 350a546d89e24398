using System.Data.Common;

namespace Backend;

/// <summary>The table of accounts, and the table of deleted uids, which can't be used again.</summary>
internal sealed class AccountStore
{
    /// <summary>The topic under which changes of accounts are in the commit log.</summary>
    public const string CommitTopic = "accounts";

    private readonly CloudStore _store;
    private readonly Action<string> _onChanged;

    /// <param name="onChanged">Called with the uid of each changed account, inside the same transaction.</param>
    public AccountStore(CloudStore store, Action<string> onChanged)
    {
        (_store, _onChanged) = (store, onChanged);
        store.Execute("""
            CREATE TABLE IF NOT EXISTS accounts (
                uid TEXT PRIMARY KEY, email TEXT, email_key TEXT UNIQUE, password TEXT, name TEXT,
                verified INTEGER NOT NULL DEFAULT 0, created INTEGER NOT NULL, signed_in INTEGER NOT NULL,
                device_secret TEXT
            ) WITHOUT ROWID
            """);
        // A negative time marks an account that was closed, but not removed yet.
        store.Execute("CREATE INDEX IF NOT EXISTS accounts_left ON accounts (uid) WHERE signed_in < 0");
        store.Execute("CREATE TABLE IF NOT EXISTS deleted (digest TEXT PRIMARY KEY) WITHOUT ROWID");
    }

    public CloudUser? Find(string uid) => _store.Query(
        "SELECT uid, email, name, verified, created, signed_in, password IS NOT NULL FROM accounts WHERE uid = $1",
        static row => new CloudUser(
            row.GetString(0), TextOrNull(row, 1), TextOrNull(row, 2), row.GetInt64(3) != 0, row.GetInt64(4),
            row.GetInt64(5), row.GetBoolean(6)),
        uid).FirstOrDefault();

    public string? FindUid(string email) =>
        _store.QueryText("SELECT uid FROM accounts WHERE email_key = $1", KeyOf(email));

    /// <summary>Returns the hash of the account's password; null if it has none.</summary>
    public string? FindPasswordHash(string uid) =>
        _store.QueryText("SELECT password FROM accounts WHERE uid = $1", uid);

    public void Add(string uid, long now) => _store.Execute(
        "INSERT INTO accounts (uid, created, signed_in) VALUES ($1, $2, $2) ON CONFLICT DO NOTHING", uid, now);

    public void SetSignedIn(string uid, long now) =>
        _store.Execute("UPDATE accounts SET signed_in = $2 WHERE uid = $1", uid, now);

    public void SetEmail(string uid, string email, bool isVerified)
    {
        _store.Execute(
            "UPDATE accounts SET email = $2, email_key = $3, verified = $4 WHERE uid = $1",
            uid, email, KeyOf(email), isVerified ? 1L : 0L);
        _onChanged(uid);
    }

    public void SetName(string uid, string name)
    {
        _store.Execute("UPDATE accounts SET name = $2 WHERE uid = $1", uid, name);
        _onChanged(uid);
    }

    public void SetPassword(string uid, string hash)
    {
        _store.Execute("UPDATE accounts SET password = $2 WHERE uid = $1", uid, hash);
        _onChanged(uid);
    }

    /// <summary>Stores the secret with which the device that created the account can open it without a password. Does
    /// nothing if there is one.</summary>
    public void SetDeviceSecret(string uid, string secret) =>
        _store.Execute("UPDATE accounts SET device_secret = $2 WHERE uid = $1 AND device_secret IS NULL", uid, secret);

    /// <summary>Deletes the device's secret, so that only the password opens the account. An account without a password
    /// keeps it.</summary>
    public void ClearDeviceSecret(string uid) =>
        _store.Execute("UPDATE accounts SET device_secret = NULL WHERE uid = $1 AND password IS NOT NULL", uid);

    public string? FindDeviceSecret(string uid) =>
        _store.QueryText("SELECT device_secret FROM accounts WHERE uid = $1", uid);

    /// <summary>Deletes everything with which an account can be opened. Its row stays until its nodes are
    /// removed.</summary>
    public void Close(string uid)
    {
        _store.Execute("""
            UPDATE accounts SET
                email = NULL, email_key = NULL, password = NULL, name = NULL, device_secret = NULL, signed_in = -1
            WHERE uid = $1
            """, uid);
        _onChanged(uid);
    }

    public List<string> FindClosed(int max) => _store.Query(
        "SELECT uid FROM accounts WHERE signed_in < 0 ORDER BY uid LIMIT $1 + 0", static row => row.GetString(0),
        (long)max);

    public void Remove(string uid)
    {
        _store.Execute("DELETE FROM accounts WHERE uid = $1", uid);
        _onChanged(uid);
    }

    /// <summary>Remembers that a uid was deleted, so that no device can create it again.</summary>
    public void MarkDeleted(string uid) =>
        _store.Execute("INSERT INTO deleted VALUES ($1) ON CONFLICT DO NOTHING", Secrets.Digest(uid));

    public bool WasDeleted(string uid) =>
        _store.QueryValue("SELECT 1 FROM deleted WHERE digest = $1", Secrets.Digest(uid)) is not null;

    /// <summary>Email addresses are compared without regard to letter case.</summary>
    private static string KeyOf(string email) => email.ToLowerInvariant();

    private static string? TextOrNull(DbDataReader row, int column) =>
        row.IsDBNull(column) ? null : row.GetString(column);
}
