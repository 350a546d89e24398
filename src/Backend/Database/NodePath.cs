namespace Backend;

/// <summary>Names of nodes, from the root down. The root's path is empty.</summary>
internal static class NodePath
{
    /// <summary>Characters of a whole path. None of ours has a tenth of it, but whatever remembers a node keeps its
    /// path.</summary>
    private const int Longest = 2000;

    private static readonly System.Buffers.SearchValues<char> Forbidden = System.Buffers.SearchValues.Create(".#$[]/");

    /// <summary>Leading, closing and doubled slashes do not count.</summary>
    public static string[] Split(string path)
    {
        CheckLength(path);
        var names = path.Split('/', StringSplitOptions.RemoveEmptyEntries);
        foreach (var name in names)
            Check(name);
        return names;
    }

    public static string Join(ReadOnlySpan<string> names) => string.Join('/', names!);

    public static void Check(string name)
    {
        CheckLength(name);
        if (name.Length == 0 || name.AsSpan().IndexOfAny(Forbidden) >= 0 || name.Any(char.IsControl))
            throw new CloudException(
                CloudError.InvalidArgument,
                $"\"{name}\" can't name a node: . # $ [ ] / and control characters are not allowed.");
    }

    /// <summary>One of the two holds the other.</summary>
    public static bool Touch(ReadOnlySpan<string> a, ReadOnlySpan<string> b)
    {
        var common = Math.Min(a.Length, b.Length);
        return a[..common].SequenceEqual(b[..common]);
    }

    private static void CheckLength(string path)
    {
        if (path.Length > Longest)
            throw new CloudException(
                CloudError.InvalidArgument, $"\"{path.AsSpan(0, 20)}…\" is too long to lead to a node.");
    }
}
