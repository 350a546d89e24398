using System.Runtime;

namespace Tirro.Shell;

/// What opening pages has made the runtime compile. It notes the methods until the program ends, and the next time
/// compiles them on a thread of its own before a page wants them.
internal static class NotedMethods
{
    private const string Name = "pages";

    /// Compiles what is known, and goes on with the notes in this folder. For once in a run.
    public static void Compile(string folder)
    {
        try
        {
            Renew(new(Path.Combine(folder, Name)), new(Path.Combine(AppContext.BaseDirectory, "methods", Name)));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Pages] Methods to compile can't be kept: {error.Message}");
        }

        Begin(folder);
    }

    public static void Begin(string folder)
    {
        ProfileOptimization.SetProfileRoot(folder);
        ProfileOptimization.StartProfile(Name);
    }

    /// The runtime writes its notes anew each time. Those of an earlier version or a short visit are worth less than
    /// those that came with the program.
    private static void Renew(FileInfo latest, FileInfo delivered)
    {
        if (delivered.Exists
            && (latest.LastWriteTimeUtc < delivered.LastWriteTimeUtc || latest.Length < delivered.Length))
            delivered.CopyTo(latest.FullName, overwrite: true);
    }
}
