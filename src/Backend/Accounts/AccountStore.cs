/*
 * Keeps one row per account in an SQLite table, and digests of the deleted uids in a second one.
 * Add makes a row with nothing but its uid and times, and the setters fill in the rest later. An
 * update for a uid without a row changes nothing and raises no error. Add doesn't look at the
 * deleted uids, so that question has to be put to WasDeleted first.
 */
using Microsoft.Data.Sqlite;

namespace Backend;

/// The accounts in the shared file.
internal sealed class AccountStore
{
    private readonly CloudFile _file;

    public AccountStore(CloudFile file)
    {
        _file = file;
        file.Run("""
            CREATE TABLE IF NOT EXISTS accounts (
                uid TEXT PRIMARY KEY, email TEXT UNIQUE COLLATE NOCASE, password TEXT, name TEXT,
                verified INTEGER NOT NULL DEFAULT 0, created INTEGER NOT NULL, signed_in INTEGER NOT NULL,
                device_secret TEXT
            ) WITHOUT ROWID
            """);
        file.Run("CREATE TABLE IF NOT EXISTS deleted (digest TEXT PRIMARY KEY) WITHOUT ROWID");
    }

    /// <summary>
    /// Columns are read by position, so the SELECT and the constructor call must change together.
    /// The hash itself stays in the file.
    /// </summary>
    public CloudUser? Find(string uid) => _file.Rows(
        "SELECT uid, email, name, verified, created, signed_in, password IS NOT NULL FROM accounts WHERE uid = $1",
        static row => new CloudUser(
            row.GetString(0), Text(row, 1), Text(row, 2), row.GetBoolean(3), row.GetInt64(4), row.GetInt64(5),
            row.GetBoolean(6)),
        uid).FirstOrDefault();

    public string? UidOf(string email) => _file.Text("SELECT uid FROM accounts WHERE email = $1", email);

    public string? PasswordOf(string uid) => _file.Text("SELECT password FROM accounts WHERE uid = $1", uid);

    /// <summary>
    /// For a uid that exists already nothing changes, not even signed_in.
    /// </summary>
    public void Add(string uid, long now) =>
        _file.Run("INSERT OR IGNORE INTO accounts (uid, created, signed_in) VALUES ($1, $2, $2)", uid, now);

    public void SetSignedIn(string uid, long now) =>
        _file.Run("UPDATE accounts SET signed_in = $2 WHERE uid = $1", uid, now);

    /// <summary>
    /// Written together, so a new address can't inherit the old one's verified flag.
    /// </summary>
    public void SetEmail(string uid, string email, bool isVerified) =>
        _file.Run("UPDATE accounts SET email = $2, verified = $3 WHERE uid = $1", uid, email, isVerified);

    public void SetName(string uid, string name) =>
        _file.Run("UPDATE accounts SET name = $2 WHERE uid = $1", uid, name);

    public void SetPassword(string uid, string hash) =>
        _file.Run("UPDATE accounts SET password = $2 WHERE uid = $1", uid, hash);

    /// The secret of the device that made the account opens it without a password. The first one stays.
    public void BindDevice(string uid, string secret) =>
        _file.Run("UPDATE accounts SET device_secret = $2 WHERE uid = $1 AND device_secret IS NULL", uid, secret);

    /// From now on only the password opens the account. Without one nobody could.
    public void ReleaseDevice(string uid) =>
        _file.Run("UPDATE accounts SET device_secret = NULL WHERE uid = $1 AND password IS NOT NULL", uid);

    public string? DeviceOf(string uid) => _file.Text("SELECT device_secret FROM accounts WHERE uid = $1", uid);

    /// For good: a device that still knows the uid must not bring it back.
    public void Delete(string uid)
    {
        _file.Run("DELETE FROM accounts WHERE uid = $1", uid);
        // The digest suffices to recognise the uid again, and a repeated deletion is ignored.
        _file.Run("INSERT OR IGNORE INTO deleted VALUES ($1)", Secrets.Digest(uid));
    }

    public bool WasDeleted(string uid) =>
        _file.Value("SELECT 1 FROM deleted WHERE digest = $1", Secrets.Digest(uid)) is not null;

    /// <summary>
    /// GetString throws on NULL, which email and name are until they are set.
    /// </summary>
    private static string? Text(SqliteDataReader row, int column) =>
        row.IsDBNull(column) ? null : row.GetString(column);
}
