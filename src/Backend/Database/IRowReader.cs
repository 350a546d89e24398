namespace Backend;

/// <summary>Takes in a node row by row, in the order of their paths: a map comes before its inner maps.</summary>
internal interface IRowReader
{
    /// <param name="path">Names from the node down to the map.</param>
    /// <param name="values">A JSON object: all of the map but its inner maps, or the next part of that.</param>
    void Add(ReadOnlySpan<char> path, ReadOnlySpan<byte> values);
}
