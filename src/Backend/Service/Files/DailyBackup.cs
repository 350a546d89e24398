using System.Data.Common;

namespace Backend;

/// <summary>Makes a daily backup of the database file, from which a damaged one is repaired. It is made on another
/// thread while nothing is written, or after four hours in any case.</summary>
internal sealed class DailyBackup(string path, TimeProvider time) : IDisposable
{
    private static readonly TimeSpan MaxAge = TimeSpan.FromDays(1);
    private static readonly TimeSpan IdleTime = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan MaxDelay = TimeSpan.FromHours(4);

    /// <summary>The shortest time between two backups. Each deleted account makes a new one due, and copying a large
    /// database takes a while.</summary>
    private static readonly TimeSpan MinInterval = TimeSpan.FromHours(1);

    /// <summary>How often the copy is flushed while it is written. Every flush of another file, and so every answer to
    /// a change, waits until the disk has all data that was written before.</summary>
    private static readonly TimeSpan FlushInterval = TimeSpan.FromMilliseconds(20);

    private readonly Lock _lock = new();
    private DateTimeOffset _idleAt = time.GetUtcNow() + IdleTime;
    private DateTimeOffset _dueAt = time.GetUtcNow();
    private DateTimeOffset _startedAt;
    private Task _backupTask = Task.CompletedTask;
    private SqliteStore? _file;
    private volatile bool _isDisposed;
    private bool _hasDeletions;

    private TimeSpan Age => (time.GetUtcNow() - File.GetLastWriteTimeUtc(PathOf(path))).Duration();

    public static string PathOf(string path) => path + ".copy";

    /// <summary>Replaces the backup by a copy of another file.</summary>
    public static void Replace(string path, string source)
    {
        var draft = PathOf(path) + ".new";
        FileRetry.Copy(source, draft);
        FileRetry.Move(draft, PathOf(path), overwrite: true);
    }

    /// <summary>Postpones the backup after a write.</summary>
    public void OnWritten() => _idleAt = time.GetUtcNow() + IdleTime;

    public void StartIfDue()
    {
        var now = time.GetUtcNow();
        if (now < _dueAt || (now < _idleAt && now < _dueAt + MaxDelay) || !_backupTask.IsCompleted)
            return;
        var age = Age;
        _dueAt = now + MaxAge - (age < MaxAge ? age : TimeSpan.Zero);
        if (age < MaxAge)
            return;
        _startedAt = now;
        _backupTask = Task.Factory.StartNew(TryCreate, TaskCreationOptions.LongRunning);
    }

    /// <summary>Makes a new backup due, since the current one contains a deleted account. The old file stays until
    /// then, but its time is set back, so that the backup is still due after a restart.</summary>
    public void Expire()
    {
        var now = time.GetUtcNow();
        if (File.Exists(PathOf(path)))
            File.SetLastWriteTimeUtc(PathOf(path), (now - MaxAge).UtcDateTime);
        _dueAt = _startedAt + MinInterval > now ? _startedAt + MinInterval : now;
        _hasDeletions = true;
    }

    /// <summary>Removes deleted accounts from the file and the backup when the program ends, since it may never be
    /// started again.</summary>
    public void EraseDeleted()
    {
        if (!_hasDeletions)
            return;
        _isDisposed = false;
        try
        {
            using SqliteStore file = new(path);
            file.Execute("DELETE FROM records");
            file.Vacuum();
        }
        catch (Exception error) when (error is DbException or IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] Deleted data may still be in the file: " + error.Message);
        }

        TryCreate();
    }

    /// <summary>Cancels a running backup.</summary>
    public void Dispose()
    {
        _isDisposed = true;
        for (var tries = 0; tries < 100 && !_backupTask.Wait(20); tries++)
        {
            lock (_lock)
                _file?.Interrupt();
        }
    }

    private void TryCreate()
    {
        try
        {
            using var fileLock = CloudFile.AcquireLock(path);
            // Another process may have made the backup meanwhile.
            if (Age < MaxAge || _isDisposed)
                return;
            using SqliteStore file = new(path);
            lock (_lock)
                _file = file;
            try
            {
                Create(file);
            }
            finally
            {
                lock (_lock)
                    _file = null;
            }
        }
        catch (Exception error)
        {
            if (!_isDisposed)
                Log.Warning("[Cloud] The daily backup has failed: " + error.Message);
        }
    }

    private void Create(SqliteStore file)
    {
        if (!file.IsIntact)
        {
            Log.Error("[Cloud] The database file is damaged, so no backup was made. The next start repairs the file.");
            return;
        }

        var (folder, name) = (Path.GetDirectoryName(Path.GetFullPath(path))!, Path.GetFileName(PathOf(path)) + ".new");
        var draft = Path.Combine(folder, name);
        // A crashed process may have left a draft.
        Delete(draft);
        var size = file.QueryNumber("PRAGMA page_count") * file.QueryNumber("PRAGMA page_size");
        // Leave space for what is written meanwhile.
        if (DiskSpace.FreeBytes(draft) < size + size / 4)
            throw new IOException("It would fill the disk.");
        try
        {
            // Create the file first, so that other users can't read it.
            DeviceFile.Write(folder, name, "");
            CopyTo(file, draft);
        }
        finally
        {
            // A failed draft could fill the disk.
            Delete(draft);
        }
    }

    private static void Delete(string draft)
    {
        foreach (var part in SqliteStore.FileSuffixes.Append("-journal"))
            FileRetry.Delete(draft + part);
    }

    private void CopyTo(SqliteStore file, string draft)
    {
        CommitLog log = new(file);
        var (copied, deleted) = (log.NewestNumber, Deleted());
        using (var draftFile = DiskFlusher.Open(draft))
        {
            var copying = Task.Run(() => file.Execute("VACUUM INTO $1", draft));
            try
            {
                while (Task.WaitAny([copying], FlushInterval) < 0)
                    RandomAccess.FlushToDisk(draftFile);
            }
            finally
            {
                // Wait also after an error, since the connection is in use until then.
                copying.GetAwaiter().GetResult();
            }
        }

        while (!TryInstall())
        {
            deleted = Deleted();
            DatabaseRepair.EraseDeleted(draft, deleted);
        }

        log.Trim(copied);

        List<string> Deleted() => file.Query("SELECT digest FROM deleted", static row => row.GetString(0));

        // Replaces the backup in a transaction, so that no account is deleted meanwhile. Returns false if one was
        // deleted since the draft was made.
        bool TryInstall()
        {
            using (var draftFile = DiskFlusher.Open(draft))
                RandomAccess.FlushToDisk(draftFile);
            return file.Write(() =>
            {
                var isClean = file.QueryNumber("SELECT count(*) FROM deleted") == deleted.Count;
                if (isClean)
                    FileRetry.Move(draft, PathOf(path), overwrite: true);
                return isClean;
            });
        }
    }
}
