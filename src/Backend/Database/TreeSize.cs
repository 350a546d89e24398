using System.Text;

namespace Backend;

/// <summary>What it takes to keep a value. Others wait until that is known, so it is found out in one go.</summary>
/// <param name="Values">In all, itself included.</param>
/// <param name="Depth">How many names lead to the deepest one.</param>
/// <param name="Paths">Bytes of the paths to all of them.</param>
/// <param name="MaxPath">Bytes of the longest one.</param>
internal readonly record struct TreeSize(int Values, int Depth, long Paths, int MaxPath)
{
    /// <summary>Bytes of a value's path, on average. Few are longer.</summary>
    private const int OfPath = 128;

    /// <summary>As many values as it is worth: a short call could become many long rows.</summary>
    public long Room => Math.Max(Values, Paths / OfPath);

    /// <param name="path">Bytes that lead to the value itself.</param>
    public static TreeSize Of(object? value, int path = 0)
    {
        var (values, depth, paths, maxPath) = (1, 0, (long)path, path);
        foreach (var (name, child) in Tree.Children(value))
        {
            var below = path + 1 + Encoding.UTF8.GetByteCount(name);
            if (child is string or long or bool or double)
            {
                values++;
                depth = Math.Max(depth, 1);
                paths += below;
                maxPath = Math.Max(maxPath, below);
            }
            else
            {
                var inner = Of(child, below);
                values += inner.Values;
                depth = Math.Max(depth, 1 + inner.Depth);
                paths += inner.Paths;
                maxPath = Math.Max(maxPath, inner.MaxPath);
            }
        }

        return new(values, depth, paths, maxPath);
    }
}
