namespace Orvo.Core;

/// <summary>Checks paths from documents, links and messages.</summary>
public static class SafePath
{
    /// <summary>Returns the full path of a file below the root.</summary>
    /// <exception cref="ArgumentException">The path is rooted, has a scheme or a step up.</exception>
    public static string GetPathBelow(string root, string path) =>
        IsBelow(path)
            ? Path.Combine(root, path)
            : throw new ArgumentException($"\"{path}\" is not a path below its folder.", nameof(path));

    /// <summary>Whether the path is relative, has no scheme, and never goes up.</summary>
    public static bool IsBelow(string path) =>
        path.Length > 0 && !Path.IsPathRooted(path) && path.AsSpan().IndexOfAny(':', '\0') < 0 &&
        !path.StartsWith('\\') && path.Split('/', '\\').All(part => !GoesUp(part));

    /// <summary>Whether this part of a path goes up. Some systems ignore spaces and dots at the end of a name, so ".. "
    /// does, too.</summary>
    private static bool GoesUp(string part) => part.Length > 1 && part.AsSpan().Trim(" .").IsEmpty;
}
