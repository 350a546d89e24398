namespace Tirro.Shell;

/// <summary>Names of templates that come from links and messages.</summary>
internal static class TemplatePath
{
    /// <summary>The path if it stays below the templates' folder, or none, with a word in the log.</summary>
    public static string? Accept(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return null;
        var isSafe = !path.Contains(':') && !path.Contains('\\') && !path.StartsWith('/')
            && !path.Split('/').Contains("..") && !path.Contains('?') && !path.Contains('#') && !path.Contains('%');
        if (isSafe)
            return path;
        Log.Warning("A link names no template of ours.");
        return null;
    }
}
