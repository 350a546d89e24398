using System.Text;

namespace Backend;

/// <summary>Checks, splits and compares paths of nodes. The root's path is empty.</summary>
internal static class NodePath
{
    /// <summary>The longest path in bytes. PostgreSQL allows no key of more than 2,700, and the program's own have less
    /// than 200.</summary>
    private const int MaxLength = 2000;

    private static readonly System.Buffers.SearchValues<char> ForbiddenCharacters =
        System.Buffers.SearchValues.Create(
            [.. ".#$[]/", .. Enumerable.Range(0, 256).Select(static i => (char)i).Where(char.IsControl)]);

    /// <summary>Compares names as the database does, by their UTF-8 bytes: surrogates come after all other
    /// characters.</summary>
    public static readonly IComparer<string> StoredOrder = Comparer<string>.Create(static (a, b) =>
    {
        var i = a.AsSpan().CommonPrefixLength(b);
        return i == a.Length || i == b.Length || char.IsSurrogate(a[i]) == char.IsSurrogate(b[i])
            ? string.CompareOrdinal(a, b) : char.IsSurrogate(a[i]) ? 1 : -1;
    });

    /// <summary>Splits a path that was checked already.</summary>
    public static string[] SplitStored(string path) => path.Split('/', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Splits and checks a path. Leading, closing and doubled slashes are ignored.</summary>
    /// <exception cref="CloudException">No node can have this path.</exception>
    public static string[] Split(string path)
    {
        CheckLength(Encoding.UTF8.GetByteCount(path));
        var names = SplitStored(path);
        foreach (var name in names)
            Check(name);
        return names;
    }

    public static string Join(ReadOnlySpan<string> names) => string.Join('/', names!);

    public static void Check(string name)
    {
        CheckLength(Encoding.UTF8.GetByteCount(name));
        if (name.Length == 0 || name.AsSpan().IndexOfAny(ForbiddenCharacters) >= 0)
        {
            throw new CloudException(
                CloudError.InvalidArgument,
                $"\"{name}\" can't name a node: . # $ [ ] / and control characters are not allowed.");
        }
    }

    /// <summary>Whether the paths are equal, or one lies below the other.</summary>
    public static bool Overlap(ReadOnlySpan<string> first, ReadOnlySpan<string> second)
    {
        var common = Math.Min(first.Length, second.Length);
        return first[..common].SequenceEqual(second[..common]);
    }

    /// <summary>Throws if a path of this length, in bytes, is too long.</summary>
    public static void CheckLength(int bytes)
    {
        if (bytes > MaxLength)
        {
            throw new CloudException(
                CloudError.InvalidArgument, $"A path with {bytes} bytes is too long to lead to a node.");
        }
    }
}
