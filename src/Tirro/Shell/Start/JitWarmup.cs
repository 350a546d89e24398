using System.Runtime;

namespace Tirro.Shell;

/// <summary>What the runtime has to make ready or to compile. It does so on a thread of its own before the main one
/// wants it: first for the start, then for the pages after it. One file would have no room for both: it takes 16,384
/// methods, and leaves out what comes later.</summary>
internal static class JitWarmup
{
    public const string Start = "start";

    private const string Pages = "pages";

    /// <summary>Until the pages had their turn.</summary>
    private static string? _folder;

    /// <summary>For once in a run. Where none came with the program, those of the last visit do: the runtime writes
    /// them into this folder.</summary>
    public static void CompileStart(string folder)
    {
        _folder = folder;
        Compile(Start, folder);
    }

    /// <summary>Once the start needs nothing more.</summary>
    public static void CompilePages()
    {
        if (Interlocked.Exchange(ref _folder, null) is { } folder)
            Compile(Pages, folder);
    }

    /// <summary>Reads what there is, and writes the file anew in the end.</summary>
    public static void Begin(string file)
    {
        ProfileOptimization.SetProfileRoot(Path.GetDirectoryName(file)!);
        ProfileOptimization.StartProfile(Path.GetFileName(file));
    }

    public static void End() => ProfileOptimization.StartProfile(null);

    private static void Compile(string name, string folder)
    {
        var delivered = Path.Combine(AppContext.BaseDirectory, "methods", name);
        if (!File.Exists(delivered))
        {
            Begin(Path.Combine(folder, name));
            return;
        }

        try
        {
            // They are read at once. The runtime would write them anew, in thousands of small pieces that hold up
            // others. Without a folder it can't.
            var passing = Directory.CreateDirectory(Path.Combine(folder, "methods")).FullName;
            File.Copy(delivered, Path.Combine(passing, name), overwrite: true);
            Begin(Path.Combine(passing, name));
            FileRetry.DeleteFolder(passing);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Start] Methods to compile can't be read: {error.Message}");
        }
    }
}
