namespace Engine;

/// <summary>A folder that is deleted after this run. It lies in memory if there is enough of it, since its files
/// needn't survive a power cut.</summary>
internal sealed class TemporaryFolder : IDisposable
{
    private const string MemoryFolder = "/dev/shm";
    private const long MinFreeBytes = 1L << 30;

    public string Path { get; } = Create();

    public void Dispose() => FileRetry.DeleteFolder(Path);

    private static string Create()
    {
        if (OperatingSystem.IsLinux() && Directory.Exists(MemoryFolder))
        {
            DeleteAbandoned();
            if (new DriveInfo(MemoryFolder).AvailableFreeSpace > MinFreeBytes)
            {
                var name = $"stage-{Environment.ProcessId}-{Guid.NewGuid():N}";
                return Directory.CreateDirectory($"{MemoryFolder}/{name}").FullName;
            }
        }

        return Directory.CreateTempSubdirectory("stage-").FullName;
    }

    /// <summary>Deletes the folders of processes that were killed, which would otherwise fill the memory some
    /// day.</summary>
    private static void DeleteAbandoned()
    {
        foreach (var folder in Directory.GetDirectories(MemoryFolder, "stage-*-*"))
        {
            try
            {
                if (!Directory.Exists("/proc/" + System.IO.Path.GetFileName(folder).Split('-')[1]))
                    Directory.Delete(folder, recursive: true);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // Another process is deleting the folder, or it belongs to another user.
            }
        }
    }
}
