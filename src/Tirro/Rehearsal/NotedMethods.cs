using System.Runtime;

namespace Tirro;

/// <summary>What the runtime has to make ready or to compile. It does so on a thread of its own before the main one wants
/// it: first what a start needs, then what pages do, for one file has no room for both.</summary>
internal static class NotedMethods
{
    public const string Start = "start";
    public const string Pages = "pages";

    private static string? _folder;

    /// <summary>For once in a run. Where none came with the program, the runtime notes them in this folder, for the next
    /// visit.</summary>
    public static void CompileStart(string folder)
    {
        _folder = folder;
        Compile(Start, folder);
    }

    /// <summary>Once the start has what it needs.</summary>
    public static void CompilePages()
    {
        if (Interlocked.Exchange(ref _folder, null) is { } folder)
            Compile(Pages, folder);
    }

    private static void Compile(string name, string folder)
    {
        var notes = Path.Combine(folder, name);
        var delivered = Path.Combine(AppContext.BaseDirectory, "methods", name);
        try
        {
            if (File.Exists(delivered))
            {
                // The runtime would write them anew, in thousands of small pieces, while others wait for it. It can't
                // where there is no folder any more.
                var passing = Directory.CreateDirectory(Path.Combine(folder, "methods")).FullName;
                notes = Path.Combine(passing, name);
                File.Copy(delivered, notes, overwrite: true);
                Begin(notes);
                Directory.Delete(passing, recursive: true);
                return;
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Start] Methods to compile can't be kept: {error.Message}");
        }

        Begin(notes);
    }

    /// <summary>Reads what there is, and writes the file anew in the end.</summary>
    public static void Begin(string file)
    {
        ProfileOptimization.SetProfileRoot(Path.GetDirectoryName(file)!);
        ProfileOptimization.StartProfile(Path.GetFileName(file));
    }

    public static void End() => ProfileOptimization.StartProfile(null);
}
