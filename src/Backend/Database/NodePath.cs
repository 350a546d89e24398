namespace Backend;

/// <summary>Names of nodes, from the root down. The root's path is empty.</summary>
internal static class NodePath
{
    private static readonly System.Buffers.SearchValues<char> Forbidden = System.Buffers.SearchValues.Create(".#$[]/");

    /// <summary>Leading, closing and doubled slashes do not count.</summary>
    public static string[] Split(string path)
    {
        var names = path.Split('/', StringSplitOptions.RemoveEmptyEntries);
        foreach (var name in names)
            Check(name);
        return names;
    }

    public static string Join(ReadOnlySpan<string> names) => string.Join('/', names!);

    public static void Check(string name)
    {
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
}
