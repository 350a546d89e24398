namespace Orvo.Core;

/// Paths that come from documents, links and messages.
public static class SafePath
{
    /// The full path of a file below the root.
    /// <exception cref="ArgumentException">The path is rooted, has a scheme or a step up.</exception>
    public static string Below(string root, string path) =>
        IsBelow(path)
            ? Path.Combine(root, path)
            : throw new ArgumentException($"\"{path}\" is not a path below its folder.", nameof(path));

    /// Relative, without a scheme, and no part of it goes up.
    public static bool IsBelow(string path) =>
        path.Length > 0 && !Path.IsPathRooted(path) && path.AsSpan().IndexOfAny(':', '\0') < 0 &&
        !path.StartsWith('\\') && path.Split('/', '\\').All(part => !GoesUp(part));

    /// Some systems drop blanks and points at the end of a name, and ".. " goes up there.
    private static bool GoesUp(string part) => part.Length > 1 && part.AsSpan().Trim(" .").IsEmpty;
}
