namespace Backend;

/// <summary>A copy of the shared file to fall back to, made once a day while nobody writes.</summary>
internal sealed class GoodCopy(CloudFile file, string path, TimeProvider time)
{
    private static readonly TimeSpan Life = TimeSpan.FromDays(1);
    private static readonly TimeSpan Quiet = TimeSpan.FromSeconds(10);

    private DateTimeOffset _next = time.GetUtcNow() + Quiet;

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
        if (now < _next)
            return;
        _next = now + Life;
        using var turn = CloudFile.TakeTurn(path);
        var age = now - File.GetLastWriteTimeUtc(PathOf(path));
        if (age.Duration() < Life)
        {
            _next = now + Life - age.Duration();
            return;
        }

        Make();
    }

    /// <summary>It has what somebody wants to be forgotten.</summary>
    public void Delete()
    {
        File.Delete(PathOf(path));
        Wait();
    }

    private void Make()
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
        file.Run("VACUUM INTO $1", draft);
        using (var made = File.OpenHandle(draft, access: FileAccess.ReadWrite))
            RandomAccess.FlushToDisk(made);
        File.Move(draft, PathOf(path), overwrite: true);
    }
}
