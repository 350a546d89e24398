using System.Text;

namespace Backend;

/// <summary>The size of a value, counted in one pass.</summary>
/// <param name="Values">The number of all values, itself included.</param>
/// <param name="Maps">The number of maps among them.</param>
/// <param name="Depth">How many names lead to the deepest value.</param>
/// <param name="Paths">The length of all paths together, in bytes.</param>
/// <param name="MaxPath">The length of the longest path, in bytes.</param>
internal readonly record struct TreeSize(int Values, int Maps, int Depth, long Paths, int MaxPath)
{
    /// <summary>The usual length of a value's path, in bytes.</summary>
    private const int BytesPerPath = 128;

    /// <summary>The number of values that count for limits. A map counts twice, since it takes a row. Long paths count
    /// as more, since a short call can create many long rows.</summary>
    public long Cost => Math.Max(Values + Maps, Paths / BytesPerPath);

    /// <param name="pathLength">The length of the value's own path, in bytes.</param>
    public static TreeSize Of(object? value, int pathLength = 0)
    {
        var (values, depth, totalPathLength, maxPathLength) = (1, 0, (long)pathLength, pathLength);
        var maps = value is SortedDictionary<string, object> ? 1 : 0;
        foreach (var (name, child) in Tree.Children(value))
        {
            var childPathLength = pathLength + 1 + Encoding.UTF8.GetByteCount(name);
            if (child is string or long or bool or double)
            {
                values++;
                depth = Math.Max(depth, 1);
                totalPathLength += childPathLength;
                maxPathLength = Math.Max(maxPathLength, childPathLength);
            }
            else
            {
                var inner = Of(child, childPathLength);
                values += inner.Values;
                maps += inner.Maps;
                depth = Math.Max(depth, 1 + inner.Depth);
                totalPathLength += inner.Paths;
                maxPathLength = Math.Max(maxPathLength, inner.MaxPath);
            }
        }

        return new(values, maps, depth, totalPathLength, maxPathLength);
    }
}
