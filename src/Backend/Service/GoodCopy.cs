namespace Backend;

/// <summary>A copy of the shared file to fall back to, made once a day while nobody writes. Who asks meanwhile is
/// answered: it has a thread and a connection of its own.</summary>
internal sealed class GoodCopy(string path, TimeProvider time) : IDisposable
{
    private static readonly TimeSpan Life = TimeSpan.FromDays(1);
    private static readonly TimeSpan Quiet = TimeSpan.FromSeconds(10);

    private readonly Lock _gate = new();
    private DateTimeOffset _next = time.GetUtcNow() + Quiet;
    private Task _making = Task.CompletedTask;
    private Task _leaving = Task.CompletedTask;
    private CloudFile? _file;
    private volatile bool _isOver;

    private TimeSpan Age => (time.GetUtcNow() - File.GetLastWriteTimeUtc(PathOf(path))).Duration();

    public static string PathOf(string path) => path + ".copy";

    /// <summary>Another file takes the copy's place.</summary>
    public static void Replace(string path, string good)
    {
        var draft = PathOf(path) + ".new";
        File.Copy(good, draft, overwrite: true);
        File.Move(draft, PathOf(path), overwrite: true);
    }

    /// <summary>Somebody has written.</summary>
    public void Wait() => _next = time.GetUtcNow() + Quiet;

    public void MakeWhenDue()
    {
        var now = time.GetUtcNow();
        if (now < _next || !_making.IsCompleted)
            return;
        var age = Age;
        _next = now + Life - (age < Life ? age : TimeSpan.Zero);
        if (age >= Life)
            _making = Task.Factory.StartNew(TryMake, TaskCreationOptions.LongRunning);
    }

    /// <summary>It has what somebody wants to be forgotten. A large file takes a while to go.</summary>
    public void Delete()
    {
        Wait();
        if (!File.Exists(PathOf(path)))
            return;
        Task.WaitAny(_leaving);
        File.Move(PathOf(path), FormerOf(path), overwrite: true);
        _leaving = Task.Run(() => File.Delete(FormerOf(path)));
    }

    /// <summary>One that is under way is given up.</summary>
    public void Dispose()
    {
        _isOver = true;
        Task.WaitAny(_leaving);
        for (var tries = 0; tries < 100 && !_making.Wait(20); tries++)
            lock (_gate)
                _file?.Interrupt();
    }

    private static string FormerOf(string path) => PathOf(path) + ".old";

    private void TryMake()
    {
        try
        {
            using var turn = CloudFile.TakeTurn(path);
            // Left by a process that ended just then.
            File.Delete(FormerOf(path));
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

        // Made first, so that nobody else can read it.
        var (folder, name) = (Path.GetDirectoryName(Path.GetFullPath(path))!, Path.GetFileName(PathOf(path)) + ".new");
        DeviceFile.Write(folder, name, "");
        var draft = Path.Combine(folder, name);
        var forgotten = Forgotten();
        file.Run("VACUUM INTO $1", draft);
        using (var made = File.OpenHandle(draft, access: FileAccess.ReadWrite))
            RandomAccess.FlushToDisk(made);
        // Inside, nobody else deletes an account. Who has done so meanwhile is still in the draft.
        file.Write(() =>
        {
            if (Forgotten() == forgotten)
                File.Move(draft, PathOf(path), overwrite: true);
            else
                File.Delete(draft);
            return true;
        });

        long Forgotten() => file.Number("SELECT count(*) FROM deleted");
    }
}
