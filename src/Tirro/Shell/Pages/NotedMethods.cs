using System.Runtime;

namespace Tirro.Shell;

/// What opening pages has made the runtime compile. It notes the methods until the program ends, and the next time
/// compiles them on a thread of its own before a page wants them.
internal static class NotedMethods
{
    private const string Name = "pages";

    /// Those that came with the program.
    private static readonly string Delivered = Path.Combine(AppContext.BaseDirectory, "methods", Name);

    /// Compiles what is known, and goes on with the notes in this folder. For once in a run.
    public static void Compile(string folder)
    {
        try
        {
            KeepMost(Path.Combine(folder, Name), Path.Combine(folder, Name + "-most"));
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

    /// The runtime writes its notes anew each time, and a short visit has few.
    private static void KeepMost(string latest, string most)
    {
        var best = new[] { latest, most, Delivered }.MaxBy(Length)!;
        foreach (var file in new[] { latest, most })
            if (file != best && Length(best) > 0)
                File.Copy(best, file, overwrite: true);
    }

    /// Notes of an earlier build are of no use.
    private static long Length(string file) =>
        File.Exists(file) && File.GetLastWriteTimeUtc(file) > File.GetLastWriteTimeUtc(typeof(NotedMethods).Assembly.Location)
            ? new FileInfo(file).Length
            : 0;
}
