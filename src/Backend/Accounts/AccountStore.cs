using Microsoft.Data.Sqlite;

namespace Backend;

/// The accounts in the shared file. Used by the cloud's thread.
internal static class AccountStore
{
    public static void Create(SqliteConnection connection) => connection.Run("""
        CREATE TABLE IF NOT EXISTS accounts (
            uid TEXT PRIMARY KEY, email TEXT UNIQUE COLLATE NOCASE, password TEXT, name TEXT, verified INTEGER NOT NULL DEFAULT 0,
            created INTEGER NOT NULL, signed_in INTEGER NOT NULL, device_secret TEXT
        ) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS codes (
            code TEXT PRIMARY KEY, kind TEXT NOT NULL, uid TEXT NOT NULL, detail TEXT, expires INTEGER NOT NULL
        ) WITHOUT ROWID;
        """);

    public static CloudUser? Find(this SqliteConnection connection, string uid)
    {
        using var command = connection.Command(
            "SELECT email, name, verified, created, signed_in, password IS NOT NULL FROM accounts WHERE uid = $1", uid);
        using var reader = command.ExecuteReader();
        return reader.Read()
            ? new(uid, reader.IsDBNull(0) ? null : reader.GetString(0), reader.IsDBNull(1) ? null : reader.GetString(1),
                reader.GetBoolean(2), reader.GetInt64(3), reader.GetInt64(4), reader.GetBoolean(5) ? ["password"] : [])
            : null;
    }

    public static string? UidOf(this SqliteConnection connection, string email) =>
        (string?)connection.Read("SELECT uid FROM accounts WHERE email = $1", email);

    public static void Add(this SqliteConnection connection, string uid, long now) =>
        connection.Run("INSERT OR IGNORE INTO accounts (uid, created, signed_in) VALUES ($1, $2, $2)", uid, now);

    /// A code that works once and for a while; only its digest is kept.
    public static string IssueCode(this SqliteConnection connection, string kind, string uid, string? detail, long expires)
    {
        var code = Secrets.New();
        connection.Run("INSERT INTO codes VALUES ($1, $2, $3, $4, $5)", Secrets.Digest(code), kind, uid, detail, expires);
        return code;
    }

    public static (string Uid, string? Detail)? TakeCode(this SqliteConnection connection, string kind, string code, long now)
    {
        using var command = connection.Command(
            "DELETE FROM codes WHERE code = $1 AND kind = $2 RETURNING uid, detail, expires", Secrets.Digest(code), kind);
        using var reader = command.ExecuteReader();
        return reader.Read() && reader.GetInt64(2) > now
            ? (reader.GetString(0), reader.IsDBNull(1) ? null : reader.GetString(1))
            : null;
    }
}
