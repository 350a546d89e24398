namespace Tirro.Shell;

/// <summary>Checks the paths of templates that come from links and messages.</summary>
internal static class TemplatePath
{
    /// <summary>Returns the path if it stays within the templates' folder, else null.</summary>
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
