using System.Data.Common;

namespace Backend;

/// <summary>A copy of the shared file to fall back to, made once a day: while nobody writes, or after some hours all
/// the same. Who asks meanwhile is answered: it has a thread and a connection of its own.</summary>
internal sealed class GoodCopy(string path, TimeProvider time) : IDisposable
{
    private static readonly TimeSpan Life = TimeSpan.FromDays(1);
    private static readonly TimeSpan Quiet = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan Patience = TimeSpan.FromHours(4);

    /// <summary>However many accounts are deleted: it may be a large file.</summary>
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

    /// <summary>Another file takes the copy's place.</summary>
    public static void Replace(string path, string good)
    {
        var draft = PathOf(path) + ".new";
        File.Copy(good, draft, overwrite: true);
        FileRetry.Move(draft, PathOf(path), overwrite: true);
    }

    /// <summary>Somebody has written.</summary>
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

    /// <summary>It has what somebody wants to be forgotten, but there is no other yet. So it counts as old from now on,
    /// also after a restart.</summary>
    public void Outdate()
    {
        var now = time.GetUtcNow();
        if (File.Exists(PathOf(path)))
            File.SetLastWriteTimeUtc(PathOf(path), (now - Life).UtcDateTime);
        _due = _begun + Pause > now ? _begun + Pause : now;
        _hasForgotten = true;
    }

    /// <summary>At the end of a program that may never be started again: what somebody wanted to be forgotten is in
    /// none of the files any more.</summary>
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

    /// <summary>One that is under way is given up.</summary>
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
            // Another process may have been quicker.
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
        // Of a process that has ended in the midst of it.
        Delete(draft);
        var size = file.Number("PRAGMA page_count") * file.Number("PRAGMA page_size");
        // Others go on writing meanwhile.
        if (Room.Of(draft) < size + size / 4)
            throw new IOException("It would fill the disk.");
        try
        {
            // Made first, so that nobody else can read it.
            DeviceFile.Write(folder, name, "");
            Fill(file, draft);
        }
        finally
        {
            // What is left of one that failed may be all the room that there was.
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

        // Nobody deletes their account in the midst of it. Who has done so before is still in the draft.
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
