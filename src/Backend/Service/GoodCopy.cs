using System.Data.Common;

namespace Backend;

/// <summary>Makes a daily backup of the database file, from which a damaged one is repaired. It is made on another
/// thread while nothing is written, or after four hours in any case.</summary>
internal sealed class GoodCopy(string path, TimeProvider time) : IDisposable
{
    private static readonly TimeSpan Life = TimeSpan.FromDays(1);
    private static readonly TimeSpan Quiet = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan Patience = TimeSpan.FromHours(4);

    /// <summary>The shortest time between two backups. They may be large, however many accounts are deleted.</summary>
    private static readonly TimeSpan Pause = TimeSpan.FromHours(1);

    private readonly Lock _gate = new();
    private DateTimeOffset _quiet = time.GetUtcNow() + Quiet;
    private DateTimeOffset _due = time.GetUtcNow();
    private DateTimeOffset _begun;
    private Task _making = Task.CompletedTask;
    private CloudFile? _file;
    private volatile bool _isOver;
    private bool _hasForgotten;

    private TimeSpan Age => (time.GetUtcNow() - File.GetLastWriteTimeUtc(PathOf(path))).Duration();

    public static string PathOf(string path) => path + ".copy";

    /// <summary>Replaces the backup by a copy of another file.</summary>
    public static void Replace(string path, string good)
    {
        var draft = PathOf(path) + ".new";
        File.Copy(good, draft, overwrite: true);
        FileRetry.Move(draft, PathOf(path), overwrite: true);
    }

    /// <summary>Postpones the backup after a write.</summary>
    public void Wait() => _quiet = time.GetUtcNow() + Quiet;

    public void MakeWhenDue()
    {
        var now = time.GetUtcNow();
        if (now < _due || (now < _quiet && now < _due + Patience) || !_making.IsCompleted)
            return;
        var age = Age;
        _due = now + Life - (age < Life ? age : TimeSpan.Zero);
        if (age < Life)
            return;
        _begun = now;
        _making = Task.Factory.StartNew(TryMake, TaskCreationOptions.LongRunning);
    }

    /// <summary>Makes a new backup due, since the present one contains a deleted account. It stays until then, but its
    /// file time is set back, so that a restart knows.</summary>
    public void Outdate()
    {
        var now = time.GetUtcNow();
        if (File.Exists(PathOf(path)))
            File.SetLastWriteTimeUtc(PathOf(path), (now - Life).UtcDateTime);
        _due = _begun + Pause > now ? _begun + Pause : now;
        _hasForgotten = true;
    }

    /// <summary>Removes deleted accounts from the file and the backup when the program ends, since it may never be
    /// started again.</summary>
    public void Clean()
    {
        if (!_hasForgotten)
            return;
        _isOver = false;
        try
        {
            using CloudFile file = new(path);
            file.Run("DELETE FROM records");
            file.Tidy();
        }
        catch (Exception error) when (error is DbException or IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] What was deleted may still lie in the file: " + error.Message);
        }

        TryMake();
    }

    /// <summary>Cancels a running backup.</summary>
    public void Dispose()
    {
        _isOver = true;
        for (var tries = 0; tries < 100 && !_making.Wait(20); tries++)
            lock (_gate)
                _file?.Interrupt();
    }

    private void TryMake()
    {
        try
        {
            using var turn = CloudFile.TakeTurn(path);
            // Another process may have made the backup meanwhile.
            if (Age < Life || _isOver)
                return;
            using CloudFile file = new(path);
            lock (_gate)
                _file = file;
            try
            {
                Make(file);
            }
            finally
            {
                lock (_gate)
                    _file = null;
            }
        }
        catch (Exception error)
        {
            if (!_isOver)
                Log.Warning("[Cloud] No copy was made: " + error.Message);
        }
    }

    private void Make(CloudFile file)
    {
        if (!file.IsWhole)
        {
            Log.Error("[Cloud] The file is damaged. The next start saves what can be read.");
            return;
        }

        var (folder, name) = (Path.GetDirectoryName(Path.GetFullPath(path))!, Path.GetFileName(PathOf(path)) + ".new");
        var draft = Path.Combine(folder, name);
        // A crashed process may have left a draft.
        Delete(draft);
        var size = file.Number("PRAGMA page_count") * file.Number("PRAGMA page_size");
        // Leave space for what is written meanwhile.
        if (Room.Of(draft) < size + size / 4)
            throw new IOException("It would fill the disk.");
        try
        {
            // Create the file first, so that other users can't read it.
            DeviceFile.Write(folder, name, "");
            Fill(file, draft);
        }
        finally
        {
            // A failed draft could fill the disk.
            Delete(draft);
        }
    }

    private static void Delete(string draft)
    {
        foreach (var part in CloudFile.Parts.Append("-journal"))
            FileRetry.Delete(draft + part);
    }

    private void Fill(CloudFile file, string draft)
    {
        CommitLog log = new(file);
        var (copied, deleted) = (log.Last, Deleted());
        file.Run("VACUUM INTO $1", draft);
        while (!TakeItsPlace())
        {
            deleted = Deleted();
            Salvage.Forget(draft, deleted);
        }

        log.Shorten(copied);

        List<string> Deleted() => file.Rows("SELECT digest FROM deleted", static row => row.GetString(0));

        // Replaces the backup in a transaction, so that no account is deleted meanwhile. Returns false if one was
        // deleted since the draft was made.
        bool TakeItsPlace()
        {
            using (var made = File.OpenHandle(draft, access: FileAccess.ReadWrite))
                RandomAccess.FlushToDisk(made);
            return file.Write(() =>
            {
                var isClean = file.Number("SELECT count(*) FROM deleted") == deleted.Count;
                if (isClean)
                    FileRetry.Move(draft, PathOf(path), overwrite: true);
                return isClean;
            });
        }
    }
}
