namespace Engine;

/// <summary>A folder that nobody needs after this run. It lies in memory where there is plenty: nothing here has to
/// outlive a power cut, so nobody should wait for a disk.</summary>
internal sealed class TemporaryFolder : IDisposable
{
    private const string MemoryFolder = "/dev/shm";
    private const long MinFreeBytes = 1L << 30;

    public string Path { get; } = Create();

    /// <summary>A download that ends just now may still put its file there.</summary>
    public void Dispose()
    {
        for (var left = 10; Directory.Exists(Path); left--)
        {
            try
            {
                Directory.Delete(Path, recursive: true);
            }
            catch (IOException) when (left > 0)
            {
                Thread.Sleep(20);
            }
        }
    }

    private static string Create()
    {
        if (OperatingSystem.IsLinux() && Directory.Exists(MemoryFolder))
        {
            DeleteAbandoned();
            if (new DriveInfo(MemoryFolder).AvailableFreeSpace > MinFreeBytes)
                return Directory.CreateDirectory($"{MemoryFolder}/stage-{Environment.ProcessId}-{Guid.NewGuid():N}").FullName;
        }

        return Directory.CreateTempSubdirectory("stage-").FullName;
    }

    /// <summary>A process that was killed has left its folder, and the memory would be full some day.</summary>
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
                // Another host is just deleting it, or it is another person's.
            }
        }
    }
}
