using System.Security.Cryptography;
using System.Text;
using Backend;
using Tirro.Shell;

namespace Tirro;

/// <summary>A data folder may have come from another computer: with the image of a disk, which many get, or out of a
/// backup. So it notes on which computers it is at home, in a form that tells nobody else.</summary>
internal sealed class HomeComputers(CloudOptions options)
{
    private const string FileName = "computers";

    /// <summary>What was here before somebody has begun anew: "former-1" and so on.</summary>
    private const string BackupPrefix = "former-";
    private const string UnfinishedBackup = BackupPrefix + "draft";

    /// <summary>What the next learner needs as well, or this program has open.</summary>
    private static readonly string[] KeptFiles =
        [FileName, CloudOptions.AddressFile, SingleInstance.LockFileName, SingleInstance.InboxName, Folders.CacheName];

    private readonly string _folder = options.DeviceFolder;
    private readonly Lazy<string?> _own = new(static () => Computer.Id is { } id
        ? Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes("Tirro on " + id))) : null);

    /// <summary>False if somebody has played in this folder on another computer, and perhaps it was another learner.
    /// Where nobody has, it begins anew, for else all with the same image would be one.</summary>
    /// <param name="awaitReaders">Before anything goes.</param>
    public bool Settle(Action awaitReaders)
    {
        // Somebody has switched off in the midst of it.
        var isLeaving = Directory.Exists(Path.Combine(_folder, UnfinishedBackup));
        if (!isLeaving && IsHome())
            return true;
        if (!isLeaving && HasLearner())
            return false;
        awaitReaders();
        BackUpAndReset();
        return true;
    }

    /// <summary>It is the same learner, here and there.</summary>
    public void AddThisComputer()
    {
        Cloud.ResetIdentity(_folder);
        Note();
    }

    private void Note()
    {
        if (_own.Value is not { } own)
            return;
        try
        {
            DeviceFile.Write(_folder, FileName, $"{DeviceFile.Read(_folder, FileName)}{own}\n");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Host] The next start doesn't know this computer: {error.Message}");
        }
    }

    /// <summary>As a device of its own. What was here is put aside.</summary>
    public void BackUpAndReset()
    {
        var draft = Directory.CreateDirectory(Path.Combine(_folder, UnfinishedBackup)).FullName;
        foreach (var entry in new DirectoryInfo(_folder).GetFileSystemInfos())
        {
            if (KeptFiles.Contains(entry.Name) || entry.Name.StartsWith(BackupPrefix, StringComparison.Ordinal))
                continue;
            if (!Path.Exists(Path.Combine(draft, entry.Name)))
                FileRetry.MoveFolder(entry.FullName, Path.Combine(draft, entry.Name));
            // Otherwise it was made since, by a start that has found it missing.
            else if (entry is DirectoryInfo)
                FileRetry.DeleteFolder(entry.FullName);
            else
                FileRetry.Delete(entry.FullName);
        }

        DeviceFile.Write(_folder, FileName, _own.Value + "\n");
        FileRetry.MoveFolder(draft, Enumerable.Range(1, int.MaxValue)
            .Select(number => Path.Combine(_folder, BackupPrefix + number))
            .First(static path => !Directory.Exists(path)));
    }

    /// <summary>Whoever has played before there was such a note goes on.</summary>
    private bool IsHome()
    {
        var known = DeviceFile.Read(_folder, FileName) ?? "";
        if (_own.Value is not { } own || known.Contains(own))
            return true;
        if (known.Length > 0)
            return IsOnNetwork();
        Note();
        return true;
    }

    /// <summary>A folder in the network is on every computer that its owner sits down at.</summary>
    private bool IsOnNetwork()
    {
        try
        {
            return new DriveInfo(OperatingSystem.IsWindows() ? Path.GetPathRoot(_folder)! : _folder).DriveType
                == DriveType.Network;
        }
        catch (ArgumentException)
        {
            // Only a drive has a letter.
            return true;
        }
    }

    /// <summary>Somebody has gone through the welcome, or has logged in there.</summary>
    private bool HasLearner()
    {
        if (Backend.Accounts.ReadUser(options)?.Email is not null)
            return true;
        Preferences settings = new(_folder);
        return settings.Has(OnboardingLauncher.PendingKey)
            ? settings.GetInt(OnboardingLauncher.PendingKey) == 0
            // What can't be read may be somebody's.
            : Directory.EnumerateFiles(_folder, "*.unreadable").Any();
    }
}
