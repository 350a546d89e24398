using System.Diagnostics;

namespace Orvo.Core;

/// <summary>Reads, copies, moves and deletes files that another program may have open for a moment, as virus scanners
/// do with each new one. Windows refuses access meanwhile, so each operation is tried again for up to a
/// second.</summary>
public static class FileRetry
{
    private const int PauseMilliseconds = 10;
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(1);

    public static string ReadAllText(string path)
    {
        var text = "";
        Run(() => text = File.ReadAllText(path));
        return text;
    }

    /// <summary>Copies a file, and replaces an earlier one.</summary>
    public static void Copy(string from, string to) => Run(() => File.Copy(from, to, overwrite: true));

    public static void Move(string from, string to, bool overwrite = false) =>
        Run(() => File.Move(from, to, overwrite));

    /// <summary>Replaces a file, and doesn't block the thread while it waits. For the main thread.</summary>
    public static async Task MoveAsync(string from, string to)
    {
        var start = Stopwatch.GetTimestamp();
        while (!TryRun(() => File.Move(from, to, overwrite: true), start))
            await Task.Delay(PauseMilliseconds);
    }

    /// <summary>Moves a folder, or a file that is treated like one.</summary>
    public static void MoveFolder(string from, string to) => Run(() => Directory.Move(from, to));

    public static void Delete(string path) => Run(() => File.Delete(path));

    /// <summary>Deletes a folder with all that is in it, if there is one. Another thread may just be writing its last
    /// file there.</summary>
    public static void DeleteFolder(string path)
    {
        var start = Stopwatch.GetTimestamp();
        // On Windows the folder can stay without an exception, while one of its files is open.
        while (!TryRun(DeleteIfExists, start) || (Directory.Exists(path) && Stopwatch.GetElapsedTime(start) < Timeout))
            Thread.Sleep(PauseMilliseconds);

        void DeleteIfExists()
        {
            try
            {
                Directory.Delete(path, recursive: true);
            }
            catch (DirectoryNotFoundException)
            {
                // Deleted by an earlier attempt or by another process.
            }
        }
    }

    private static void Run(Action operation)
    {
        var start = Stopwatch.GetTimestamp();
        while (!TryRun(operation, start))
            Thread.Sleep(PauseMilliseconds);
    }

    /// <summary>Returns false if the operation has to be tried again.</summary>
    private static bool TryRun(Action operation, long start)
    {
        try
        {
            operation();
            return true;
        }
        catch (Exception error) when (MayBeInUse(error) && Stopwatch.GetElapsedTime(start) < Timeout)
        {
            return false;
        }
    }

    /// <summary>Whether another program or thread may be using the file or folder. Windows has four errors for that.
    /// One of them, denied access, can also be permanent.</summary>
    private static bool MayBeInUse(Exception error)
    {
        const int sharingViolation = 32;
        const int lockViolation = 33;
        const int folderNotEmpty = 145;
        const int folderNotEmptyOnLinux = 39;
        const int folderNotEmptyOnMacOS = 66;
        var code = error.HResult & 0xFFFF;
        return OperatingSystem.IsWindows()
            ? error is UnauthorizedAccessException || code is sharingViolation or lockViolation or folderNotEmpty
            : code == (OperatingSystem.IsMacOS() ? folderNotEmptyOnMacOS : folderNotEmptyOnLinux);
    }
}
