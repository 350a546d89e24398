using System.Text;

namespace Backend;

/// <summary>Writes a node as JSON while its rows come: years of progress are never in memory as a tree, which would
/// take ten times as much.</summary>
internal sealed class NodeJson : IRowReader, IDisposable
{
    private readonly ChunkedStream _json = new();

    /// <summary>The maps that the last row is in, from the root down, by the length of their paths.</summary>
    private readonly Stack<int> _open = [];
    private char[] _last = new char[256];
    private bool _isFirst = true;

    public NodeJson()
    {
        _open.Push(0);
        _json.Write("{"u8);
    }

    public void Add(ReadOnlySpan<char> path, ReadOnlySpan<byte> values)
    {
        while (!NodeRows.IsWithin(path, _last.AsSpan(0, _open.Peek())))
            Close();
        if (path.Length > _last.Length)
            _last = new char[2 * path.Length];
        path.CopyTo(_last);
        while (_open.Peek() is var length && length < path.Length)
        {
            var name = NodeRows.NameIn(length);
            var end = path[name..].IndexOf('/') is var next and >= 0 ? name + next : path.Length;
            WriteComma();
            _json.Write(Encoding.UTF8.GetBytes(((JsonNode)path[name..end].ToString()).ToJson() + ":{"));
            _open.Push(end);
            _isFirst = true;
        }

        WriteComma();
        _json.Write(values[1..^1]);
    }

    public Stream Finish()
    {
        while (_open.Count > 0)
            Close();
        return _json;
    }

    /// <summary>With what it has written.</summary>
    public void Dispose() => _json.Dispose();

    private void Close()
    {
        _open.Pop();
        _json.Write("}"u8);
        _isFirst = false;
    }

    private void WriteComma()
    {
        if (!_isFirst)
            _json.Write(","u8);
        _isFirst = false;
    }
}
