using System.Diagnostics;

namespace Orvo.Core;

/// <summary>Reads, moves and deletes files that another program may have open for a moment, as virus scanners do with
/// each new one. Windows refuses access meanwhile, so each operation is tried again for up to a second.</summary>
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

    public static void Move(string from, string to, bool overwrite = false) =>
        Run(() => File.Move(from, to, overwrite));

    /// <summary>Moves a folder, or a file that is treated like one.</summary>
    public static void MoveFolder(string from, string to) => Run(() => Directory.Move(from, to));

    public static void Delete(string path) => Run(() => File.Delete(path));

    /// <summary>Deletes a folder with all that is in it.</summary>
    public static void DeleteFolder(string path) => Run(() => Directory.Delete(path, recursive: true));

    private static void Run(Action operation)
    {
        var start = Stopwatch.GetTimestamp();
        while (true)
        {
            try
            {
                operation();
                return;
            }
            catch (Exception error) when (MayBeInUse(error) && Stopwatch.GetElapsedTime(start) < Timeout)
            {
                Thread.Sleep(PauseMilliseconds);
            }
        }
    }

    /// <summary>Whether another program may have the file open. Windows has four errors for that. One of them, denied
    /// access, can also be permanent.</summary>
    private static bool MayBeInUse(Exception error)
    {
        const int sharingViolation = 32;
        const int lockViolation = 33;
        const int folderNotEmpty = 145;
        return OperatingSystem.IsWindows() && (error is UnauthorizedAccessException
            || (error.HResult & 0xFFFF) is sharingViolation or lockViolation or folderNotEmpty);
    }
}
