namespace Orvo.Core;

/// <summary>Paths that come from documents, links and messages.</summary>
public static class SafePath
{
    /// <summary>The full path of a file below the root.</summary>
    /// <exception cref="ArgumentException">The path is rooted, has a scheme or a step up.</exception>
    public static string Below(string root, string path) =>
        IsBelow(path)
            ? Path.Combine(root, path)
            : throw new ArgumentException($"\"{path}\" is not a path below its folder.", nameof(path));

    /// <summary>Relative, without a scheme, and no part of it goes up.</summary>
    public static bool IsBelow(string path) =>
        path.Length > 0 && !Path.IsPathRooted(path) && path.AsSpan().IndexOfAny(':', '\0') < 0 &&
        !path.StartsWith('\\') && path.Split('/', '\\').All(part => !GoesUp(part));

    /// <summary>Some systems drop blanks and points at the end of a name, and ".. " goes up there.</summary>
    private static bool GoesUp(string part) => part.Length > 1 && part.AsSpan().Trim(" .").IsEmpty;
}
