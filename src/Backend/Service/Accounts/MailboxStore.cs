namespace Backend;

/// <summary>The outbox folders of the devices on which each account was signed in. A local cloud delivers the account's
/// mails only there.</summary>
internal sealed class MailboxStore
{
    private readonly CloudStore _store;
    private readonly string _cloudFolder;

    /// <param name="cloudFile">The cloud's file. Outbox folders below its folder move with it, so they are stored
    /// relative to that.</param>
    public MailboxStore(CloudStore store, string cloudFile = "")
    {
        (_store, _cloudFolder) = (store, Path.GetFullPath(Path.Combine(cloudFile, "..")));
        store.Execute("""
            CREATE TABLE IF NOT EXISTS mailboxes (
                uid TEXT NOT NULL, folder TEXT NOT NULL, since INTEGER NOT NULL, PRIMARY KEY (uid, folder)
            ) WITHOUT ROWID
            """);
    }

    public void Add(string uid, Outbox outbox, long now) => _store.Execute(
        "INSERT INTO mailboxes VALUES ($1, $2, $3) ON CONFLICT DO NOTHING", uid, StoredPathOf(outbox), now);

    /// <summary>Removes a device's folder. The account's first one stays, so that a password can still be reset after
    /// signing out everywhere.</summary>
    public void Remove(string uid, Outbox outbox) => _store.Execute("""
        DELETE FROM mailboxes WHERE uid = $1 AND folder = $2 AND
            since > (SELECT MIN(since) FROM mailboxes WHERE uid = $1)
        """, uid, StoredPathOf(outbox));

    public void DeleteAll(string uid) => _store.Execute("DELETE FROM mailboxes WHERE uid = $1", uid);

    /// <summary>Returns the given outbox if the account was signed in on that device, otherwise the newest one that
    /// still exists; null if there is none.</summary>
    public Outbox? Find(string uid, Outbox outbox) => _store.Query(
            "SELECT folder FROM mailboxes WHERE uid = $1 ORDER BY folder = $2 DESC, since DESC",
            row => Path.GetFullPath(row.GetString(0), _cloudFolder), uid, StoredPathOf(outbox))
        .Where(static folder => Directory.Exists(Path.GetDirectoryName(folder)))
        .Select(static folder => new Outbox(folder)).FirstOrDefault();

    private string StoredPathOf(Outbox outbox) => Path.GetRelativePath(_cloudFolder, outbox.Folder) is var path
        && path.StartsWith(".." + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? outbox.Folder : path;
}
