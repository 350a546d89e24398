namespace Backend;

/// <summary>Receives the rows of a node in the order of their paths, so that a map comes before its inner
/// maps.</summary>
internal interface IRowReader
{
    /// <param name="path">The path of the map, relative to the node.</param>
    /// <param name="values">A JSON object: the values of the map without its inner maps, or the next part of
    /// them.</param>
    void Add(ReadOnlySpan<char> path, ReadOnlySpan<byte> values);
}
