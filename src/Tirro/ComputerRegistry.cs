using System.Security.Cryptography;
using System.Text;
using Backend;
using Tirro.Accounts;
using Tirro.Shell;

namespace Tirro;

/// <summary>Finds out whether a data folder was copied from another computer, with a disk image or from a backup.
/// Without this, all copies would be the same device to the cloud. The folder lists the hashed ids of the computers on
/// which it is used.</summary>
internal sealed class ComputerRegistry(CloudOptions options)
{
    private const string FileName = "computers";

    /// <summary>The prefix of the folders to which earlier data are moved, such as "former-1".</summary>
    private const string BackupPrefix = "former-";
    private const string UnfinishedBackup = BackupPrefix + "draft";

    /// <summary>The files that stay when the others are moved away: the next learner needs them, or this program has
    /// them open.</summary>
    private static readonly string[] KeptFiles =
    [
        FileName, CloudOptions.ServerUrlFile, SingleInstance.LockFileName, SingleInstance.InboxName, Folders.CacheName,
    ];

    private readonly string _folder = options.DeviceFolder;
    private readonly Lazy<string?> _thisComputerHash = new(static () => Computer.Id is { } id
        ? Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes("Tirro on " + id))) : null);

    /// <summary>Prepares the folder for this computer. Returns false if it has the progress of a learner on another
    /// computer, who may be a different one, so that the user has to be asked. A copied folder without progress is
    /// reset.</summary>
    /// <param name="waitForReaders">Waits until the folder's files aren't read any more. Called before
    /// they are moved.</param>
    public bool PrepareFolder(Action waitForReaders)
    {
        // The computer was switched off during an earlier reset, which is completed now.
        var isResetUnfinished = Directory.Exists(Path.Combine(_folder, UnfinishedBackup));
        if (!isResetUnfinished && IsKnownComputer())
            return true;
        if (!isResetUnfinished && HasLearner())
            return false;
        waitForReaders();
        BackUpAndReset();
        return true;
    }

    /// <summary>Keeps the progress, and adds this computer to the list. Called if the same learner uses both
    /// computers.</summary>
    public void AddThisComputer()
    {
        Cloud.ResetIdentity(_folder);
        if (_thisComputerHash.Value is not { } thisComputer)
            return;
        try
        {
            DeviceFile.Write(_folder, FileName, $"{DeviceFile.Read(_folder, FileName)}{thisComputer}\n");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Host] The next start doesn't know this computer: {error.Message}");
        }
    }

    /// <summary>Moves the earlier data to a backup, so that this computer starts as a new device.</summary>
    public void BackUpAndReset()
    {
        var draft = Directory.CreateDirectory(Path.Combine(_folder, UnfinishedBackup)).FullName;
        foreach (var entry in new DirectoryInfo(_folder).GetFileSystemInfos())
        {
            if (KeptFiles.Contains(entry.Name) || entry.Name.StartsWith(BackupPrefix, StringComparison.Ordinal))
                continue;
            if (!Path.Exists(Path.Combine(draft, entry.Name)))
                FileRetry.MoveFolder(entry.FullName, Path.Combine(draft, entry.Name));
            // Otherwise a later start has found it missing, and created it again.
            else if (entry is DirectoryInfo)
                FileRetry.DeleteFolder(entry.FullName);
            else
                FileRetry.Delete(entry.FullName);
        }

        DeviceFile.Write(_folder, FileName, _thisComputerHash.Value + "\n");
        FileRetry.MoveFolder(draft, Enumerable.Range(1, int.MaxValue)
            .Select(number => Path.Combine(_folder, BackupPrefix + number))
            .First(static path => !Directory.Exists(path)));
    }

    /// <summary>Whether this computer is in the list. A folder without a list gets one. It may be a backup that was
    /// moved back, and its original may be in use on another computer.</summary>
    private bool IsKnownComputer()
    {
        var knownComputers = DeviceFile.Read(_folder, FileName) ?? "";
        if (_thisComputerHash.Value is not { } thisComputer || knownComputers.Contains(thisComputer))
            return true;
        if (knownComputers.Length > 0)
            return IsOnNetworkDrive();
        AddThisComputer();
        return true;
    }

    /// <summary>Whether the folder is on a network drive, which its owner can use from several computers.</summary>
    private bool IsOnNetworkDrive()
    {
        try
        {
            DriveInfo drive = new(OperatingSystem.IsWindows() ? Path.GetPathRoot(_folder)! : _folder);
            return drive is { DriveType: DriveType.Network } or { DriveFormat: "fuse.sshfs" };
        }
        catch (ArgumentException)
        {
            // The path has no drive letter, so it is a network path.
            return true;
        }
    }

    /// <summary>Whether a learner has completed the onboarding or signed in.</summary>
    private bool HasLearner()
    {
        if (Backend.Accounts.ReadUser(options)?.Email is not null)
            return true;
        Preferences preferences = new(_folder);
        // After a log-out, the account is still in the folder.
        if (LastAccount.Read(preferences) is { Uid: not "", Cloud: LastAccount.ThisComputer })
            return true;
        return preferences.Has(OnboardingLauncher.PendingKey)
            ? preferences.GetInt(OnboardingLauncher.PendingKey) == 0
            // Unreadable settings may have belonged to a learner.
            : Directory.EnumerateFiles(_folder, "*.unreadable").Any();
    }
}
