namespace Engine;

/// <summary>The one copy of the program that runs on a data folder. A second start leaves it the link that it was
/// given, and ends.</summary>
public sealed class RunningCopy : IDisposable
{
    private const int LongestWait = 2000;

    private readonly FileStream _claim;
    private readonly string _inbox;
    private readonly Lock _reading = new();
    private Task<FileSystemWatcher>? _watcher;

    private RunningCopy(FileStream claim, string inbox) => (_claim, _inbox) = (claim, inbox);

    /// <summary>None if another copy runs on this folder; it has the link now, and shows itself.</summary>
    public static RunningCopy? Claim(string folder, string link)
    {
        var inbox = Path.Combine(folder, "links");
        Directory.CreateDirectory(inbox);
        for (var tries = 0; tries < 2; tries++)
        {
            try
            {
                // The system lets go of it however the process ends.
                var claim = Path.Combine(folder, "running");
                return new(File.Open(claim, FileMode.OpenOrCreate, FileAccess.Write, FileShare.None), inbox);
            }
            catch (IOException)
            {
                if (HandOver(inbox, link))
                    return null;
            }
        }

        Log.Warning("[Host] Another copy runs, but does not answer.");
        return null;
    }

    /// <summary>Hands on what second starts bring, also what has come before this.</summary>
    /// <param name="linkArrived">Called on a pool thread; the link is empty if the second start had none.</param>
    public void Follow(Action<string> linkArrived)
    {
        // It takes a while, and a link that comes meanwhile is read then.
        _watcher = Task.Run(() => Watch(linkArrived));
        _watcher.LogErrors();
    }

    public void Dispose()
    {
        if (_watcher?.ContinueWith(static watching => watching.IsCompletedSuccessfully).Result == true)
            _watcher.Result.Dispose();
        _claim.Dispose();
    }

    /// <summary>True once the running copy has taken the link. If it is just ending, nobody will.</summary>
    private static bool HandOver(string inbox, string link)
    {
        var name = $"{DateTime.UtcNow.Ticks:x16}-{Guid.NewGuid():n}";
        DeviceFile.Write(inbox, name, link);
        var file = Path.Combine(inbox, name);
        for (var waited = 0; File.Exists(file); waited += 20)
        {
            if (waited >= LongestWait)
            {
                File.Delete(file);
                return false;
            }

            Thread.Sleep(20);
        }

        return true;
    }

    private FileSystemWatcher Watch(Action<string> linkArrived)
    {
        FileSystemWatcher watcher = new(_inbox) { NotifyFilter = NotifyFilters.FileName };
        // A draft gets its name when it is whole.
        watcher.Renamed += (_, _) => Read(linkArrived);
        watcher.EnableRaisingEvents = true;
        Read(linkArrived);
        return watcher;
    }

    private void Read(Action<string> linkArrived)
    {
        lock (_reading)
            try
            {
                // Drafts have an extension; names begin with the time.
                foreach (var file in Directory.GetFiles(_inbox).Where(f => !Path.HasExtension(f)).Order())
                {
                    var link = File.ReadAllText(file);
                    File.Delete(file);
                    linkArrived(link);
                }
            }
            catch (Exception error)
            {
                LogOutput.WriteException(error, "A link from a second start");
            }
    }
}
