using System.Buffers.Text;
using System.Text;

namespace Engine;

/// <summary>The only instance of the program that runs on a data folder. A second start hands its link to that
/// instance, and ends.</summary>
public sealed class SingleInstance : IDisposable
{
    /// <summary>File in the data folder that the running instance keeps locked.</summary>
    public const string LockFileName = "running";

    /// <summary>Folder in the data folder where second starts leave their links.</summary>
    public const string InboxName = "links";

    /// <summary>How long a second start waits until the running instance has read its link.</summary>
    private const int TimeoutMilliseconds = 4000;
    private const int PollMilliseconds = 20;

    /// <summary>Longest encoded link that still fits into a file name.</summary>
    private const int MaxLinkLengthInName = 200;

    private readonly FileStream _lockFile;
    private readonly string _inbox;
    private readonly Lock _readLock = new();
    private Task<FileSystemWatcher>? _watcher;

    private SingleInstance(FileStream lockFile, string inbox)
    {
        _lockFile = lockFile;
        _inbox = inbox;
    }

    /// <summary>Claims a data folder for this process. Returns null if another instance runs on it, which then receives
    /// the link and shows its window. If that instance is just ending, this one takes its place.</summary>
    /// <exception cref="TimeoutException">Another instance runs, but doesn't answer.</exception>
    public static SingleInstance? Claim(string folder, string link)
    {
        var inbox = Path.Combine(folder, InboxName);
        try
        {
            Directory.CreateDirectory(inbox);
            if (TryClaim(folder, inbox) is { } instance)
                return instance;
        }
        catch (UnauthorizedAccessException)
        {
            MakeWritable(folder);
            Directory.CreateDirectory(inbox);
            if (TryClaim(folder, inbox) is { } instance)
                return instance;
        }

        var linkFile = LeaveLink(inbox, link);
        for (var waited = 0; waited < TimeoutMilliseconds; waited += PollMilliseconds)
        {
            Thread.Sleep(PollMilliseconds);
            if (!File.Exists(linkFile))
                return null;
            if (TryClaim(folder, inbox) is not { } instance)
                continue;
            FileRetry.Delete(linkFile);
            return instance;
        }

        FileRetry.Delete(linkFile);
        throw new TimeoutException($"Another instance runs on {folder}, but does not answer.");
    }

    /// <summary>Passes on the links of all second starts from now on, and those that already wait in the
    /// inbox.</summary>
    /// <param name="linkArrived">Called on a pool thread, with the link and with the token that lets a window come to
    /// the front on Wayland. Either is empty if the second start had none. If it returns false, the link is left to the
    /// next instance.</param>
    public void ReceiveLinks(Func<string, string, bool> linkArrived)
    {
        // On another thread, because creating a watcher takes a while. Links that come meanwhile are read after that.
        _watcher = Task.Run(() => WatchInbox(linkArrived));
        _watcher.LogErrors();
    }

    public void Dispose()
    {
        if (_watcher?.ContinueWith(static watching => watching.IsCompletedSuccessfully).Result == true)
            _watcher.Result.Dispose();
        _lockFile.Dispose();
    }

    /// <summary>Makes all files in a folder writable, since those from a backup may be write-protected. A failure is
    /// only logged.</summary>
    public static void MakeWritable(string path)
    {
        DirectoryInfo folder = new(path);
        try
        {
            foreach (var entry in folder.EnumerateFileSystemInfos("*", SearchOption.AllDirectories).Prepend(folder))
            {
                // An entry that was deleted meanwhile seems to have all attributes.
                if (entry.Exists && entry.Attributes.HasFlag(FileAttributes.ReadOnly))
                    entry.Attributes &= ~FileAttributes.ReadOnly;
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Files] {folder} stays write-protected: {error.Message}");
        }
    }

    private static SingleInstance? TryClaim(string folder, string inbox)
    {
        try
        {
            // The system unlocks it however the process ends.
            var lockPath = Path.Combine(folder, LockFileName);
            return new(DeviceFile.Open(lockPath, FileMode.OpenOrCreate, FileShare.None), inbox);
        }
        catch (IOException)
        {
            return null;
        }
    }

    /// <summary>Leaves a link in the inbox, and returns the path of its file. A full disk has space for the name of a
    /// file, but not for its text, so the link is then put into the name. If it is too long for that, the other
    /// instance only shows its window.</summary>
    private static string LeaveLink(string inbox, string link)
    {
        var name = $"{DateTime.UtcNow.Ticks:x16}-{Guid.NewGuid():n}";
        var activationToken = Environment.GetEnvironmentVariable("XDG_ACTIVATION_TOKEN")
            ?? Environment.GetEnvironmentVariable(X11Startup.IdVariable);
        try
        {
            DeviceFile.Write(inbox, name, $"{activationToken}\n{link}");
        }
        catch (IOException)
        {
            FileRetry.Delete(Path.Combine(inbox, name + ".new"));
            var encodedLink = Base64Url.EncodeToString(Encoding.UTF8.GetBytes(link));
            name += encodedLink.Length > MaxLinkLengthInName ? "" : "-" + encodedLink;
            DeviceFile.Write(inbox, name, "");
        }

        return Path.Combine(inbox, name);
    }

    private static (string Link, string ActivationToken) ReadLinkFile(string linkFile)
    {
        if (Path.GetFileName(linkFile).Split('-', 3) is [_, _, var encodedLink])
        {
            var isWhole = Base64Url.IsValid(encodedLink);
            return (isWhole ? Encoding.UTF8.GetString(Base64Url.DecodeFromChars(encodedLink)) : "", "");
        }

        return FileRetry.ReadAllText(linkFile).Split('\n', 2) is [var token, var link] ? (link, token) : ("", "");
    }

    private FileSystemWatcher WatchInbox(Func<string, string, bool> linkArrived)
    {
        FileSystemWatcher watcher = new(_inbox) { NotifyFilter = NotifyFilters.FileName };
        // A link file gets its final name when it is complete.
        watcher.Renamed += (_, _) => ReadInbox(linkArrived);
        watcher.EnableRaisingEvents = true;
        ReadInbox(linkArrived);
        return watcher;
    }

    private void ReadInbox(Func<string, string, bool> linkArrived)
    {
        lock (_readLock)
        {
            // Incomplete files have an extension. The names begin with the time, so that the links come in their order.
            foreach (var file in Directory.GetFiles(_inbox).Where(static file => !Path.HasExtension(file)).Order())
            {
                try
                {
                    var (link, activationToken) = ReadLinkFile(file);
                    if (linkArrived(link, activationToken))
                        FileRetry.Delete(file);
                }
                catch (Exception error)
                {
                    LogOutput.WriteException(error, "A link from a second start");
                }
            }
        }
    }
}
