using System.Runtime;

namespace Tirro.Shell;

/// <summary>Compiles methods on another thread before the main thread needs them: first those of the start, then those
/// of the pages. They are in two files, since the runtime reads no more than 16,384 methods from one.</summary>
internal static class JitWarmup
{
    public const string StartProfile = "start";

    private const string PagesProfile = "pages";

    /// <summary>The folder into which the runtime may write. Null once the pages' methods were compiled.</summary>
    private static string? _folder;

    /// <summary>Compiles the start's methods. Without a file that came with the program, the runtime writes one into
    /// this folder for the next start.</summary>
    public static void CompileStart(string folder)
    {
        _folder = folder;
        Compile(StartProfile, folder);
    }

    /// <summary>Compiles the pages' methods. Called once, when the start is over.</summary>
    public static void CompilePages()
    {
        if (Interlocked.Exchange(ref _folder, null) is { } folder)
            Compile(PagesProfile, folder);
    }

    /// <summary>Compiles the methods in a file, and records those that the runtime compiles until
    /// <see cref="EndRecording"/>.</summary>
    public static void BeginRecording(string file)
    {
        ProfileOptimization.SetProfileRoot(Path.GetDirectoryName(file)!);
        ProfileOptimization.StartProfile(Path.GetFileName(file));
    }

    public static void EndRecording() => ProfileOptimization.StartProfile(null);

    private static void Compile(string name, string folder)
    {
        var packagedFile = Path.Combine(AppContext.BaseDirectory, "methods", name);
        if (!File.Exists(packagedFile))
        {
            BeginRecording(Path.Combine(folder, name));
            return;
        }

        try
        {
            // A copy is read, and deleted at once: the runtime would write to the file in thousands of small pieces,
            // which slows down other threads. Each process has its own, since two may start at the same time.
            var temporaryFolder = Directory.CreateTempSubdirectory("methods-").FullName;
            FileRetry.Copy(packagedFile, Path.Combine(temporaryFolder, name));
            BeginRecording(Path.Combine(temporaryFolder, name));
            FileRetry.DeleteFolder(temporaryFolder);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Start] Methods to compile can't be read: {error.Message}");
        }
    }
}
