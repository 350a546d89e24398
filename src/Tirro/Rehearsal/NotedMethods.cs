using System.Runtime;

namespace Tirro;

/// <summary>What the runtime has to make ready or to compile for a start and for the pages after it. It does so on a
/// thread of its own before the main one wants it.</summary>
internal static class NotedMethods
{
    private const string Name = "pages";

    /// <summary>Those that came with the program, or, without any, those of the last visit: the runtime writes them
    /// into this folder. For once in a run, for it writes thousands of small pieces when others take their
    /// place.</summary>
    public static void Compile(string folder)
    {
        var notes = Path.Combine(folder, Name);
        try
        {
            var delivered = Path.Combine(AppContext.BaseDirectory, "methods", Name);
            if (File.Exists(delivered))
                File.Copy(delivered, notes, overwrite: true);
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
