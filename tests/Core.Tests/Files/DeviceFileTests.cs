/*
 * Checks that DeviceFile.Write replaces a file although another handle holds it open for a moment.
 */
namespace Core.Tests;

public sealed class DeviceFileTests
{
    /// <summary>On Windows, a new file can't be replaced while a virus scanner reads it.</summary>
    [Fact]
    public void ReplacesAFileThatIsBrieflyOpenElsewhere()
    {
        var folder = Directory.CreateTempSubdirectory("device-file-").FullName;
        try
        {
            DeviceFile.Write(folder, "settings", "old");
            // Sharing without FileShare.Delete is what keeps Windows from replacing the file. The
            // timer closes the handle after about 100 milliseconds, so the second write must
            // outlast that time.
            FileStream scanned = new(
                Path.Combine(folder, "settings"), FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
            using Timer end = new(_ => scanned.Dispose(), null, dueTime: 100, period: Timeout.Infinite);
            DeviceFile.Write(folder, "settings", "new");
            Assert.Equal("new", DeviceFile.Read(folder, "settings"));
        }
        finally
        {
            FileRetry.DeleteFolder(folder);
        }
    }
}
