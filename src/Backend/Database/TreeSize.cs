using System.Text;

namespace Backend;

/// <summary>The size of a value, counted in one pass.</summary>
/// <param name="Values">The number of all values, itself included.</param>
/// <param name="Depth">How many names lead to the deepest value.</param>
/// <param name="Paths">The length of all paths together, in bytes.</param>
/// <param name="MaxPath">The length of the longest path, in bytes.</param>
internal readonly record struct TreeSize(int Values, int Depth, long Paths, int MaxPath)
{
    /// <summary>The usual length of a value's path, in bytes.</summary>
    private const int BytesPerPath = 128;

    /// <summary>The number of values that count for limits. Long paths count as more, since a short call can create
    /// many long rows.</summary>
    public long Cost => Math.Max(Values, Paths / BytesPerPath);

    /// <param name="path">The length of the value's own path, in bytes.</param>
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
