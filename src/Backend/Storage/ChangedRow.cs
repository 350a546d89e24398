using System.Buffers;
using System.Text;

namespace Backend;

/// <summary>A row that a server sends to a device which keeps a copy of the node. See <see cref="MapRow"/>.</summary>
/// <param name="Path">The row's path, relative to the node.</param>
/// <param name="NextName">The first name of the map's next row; empty if this is the last one.</param>
/// <param name="Values">A JSON object; empty if the row was removed.</param>
internal readonly record struct ChangedRow(string Path, string NextName, string Values)
{
    /// <summary>Reads the rows of a page.</summary>
    public static IEnumerable<ChangedRow> Parse(string page)
    {
        var fields = page.Split('\n');
        for (var i = 0; i + 3 < fields.Length; i += 3)
            yield return new(fields[i], fields[i + 1], fields[i + 2]);
    }
}

/// <summary>Writes a page of <see cref="ChangedRow"/> as one text with a field in each line, since a list of values
/// takes many times as long to serialise and to parse. Neither names nor compact JSON contain a line break.</summary>
/// <param name="node">The path of the node's first row.</param>
internal sealed class ChangedRowWriter(string node)
{
    /// <summary>The SQL for a row's values. Long ones are read separately: a database on a server sends all rows that a
    /// page might contain, although only the first ones fit.</summary>
    public const string ShortValues = "CASE WHEN octet_length(value) <= 8000 THEN value ELSE 'long' END";

    private readonly ArrayBufferWriter<byte> _page = new(MapTable.PageLength);
    private readonly int _nodeLength = Encoding.UTF8.GetByteCount(node);
    private int _count;

    public bool IsFull { get; private set; }

    /// <summary>Whether the page consists of a row whose values are still to be added.</summary>
    public bool LacksValues { get; private set; }

    /// <summary>The whole page; null if it has no rows.</summary>
    public string? Text => _count > 0 ? Encoding.UTF8.GetString(_page.WrittenSpan) : null;

    /// <summary>Adds a row. Returns false if it belongs to the next page.</summary>
    /// <param name="values">The result of <see cref="ShortValues"/>; empty if the row was removed.</param>
    /// <param name="nextPath">The path of the next row in the database.</param>
    public bool TryAdd(ReadOnlySpan<byte> path, ReadOnlySpan<byte> values, ReadOnlySpan<byte> nextPath)
    {
        var isLong = values.SequenceEqual("long"u8);
        IsFull |= _count > 0 && (isLong || _page.WrittenCount + values.Length > MapTable.PageLength);
        if (IsFull)
            return false;
        _count++;
        LacksValues = isLong;
        IsFull = isLong || _count == MapTable.MaxRowsOfPage;
        AddField(path[_nodeLength..]);
        AddField(MapRow.NextNameOf(path, nextPath));
        if (!isLong)
            AddField(values);
        return true;
    }

    /// <summary>Adds the values of the row that lacks them.</summary>
    public void AddValues(string values)
    {
        AddField(Encoding.UTF8.GetBytes(values));
        LacksValues = false;
    }

    private void AddField(ReadOnlySpan<byte> field)
    {
        _page.Write(field);
        _page.Write("\n"u8);
    }
}
