namespace Core.Tests;

public sealed class FileRetryTests
{
    /// <summary>A download that is just ending may still write its file while its folder is deleted.</summary>
    [Fact]
    public void DeletesAFolderInWhichAnotherThreadStillWrites()
    {
        for (var round = 0; round < 20; round++)
        {
            var folder = Directory.CreateTempSubdirectory("file-retry-").FullName;
            Thread writer = new(() => WriteFiles(folder));
            writer.Start();
            SpinWait.SpinUntil(() => File.Exists(Path.Combine(folder, "10")));
            FileRetry.DeleteFolder(folder);
            writer.Join();
            Assert.False(Directory.Exists(folder));
        }
    }

    private static void WriteFiles(string folder)
    {
        try
        {
            for (var i = 0; i < 1000; i++)
                File.WriteAllText(Path.Combine(folder, $"{i}"), "");
        }
        catch (Exception error) when (error is DirectoryNotFoundException or UnauthorizedAccessException)
        {
            // Deleted before the last file. Windows denies access to a folder that is being deleted.
        }
    }
}
