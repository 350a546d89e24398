using System.Buffers;
using System.Text;

namespace Backend;

/// <summary>Writes a node as JSON while its rows come: years of progress are never in memory as a tree, which would
/// take ten times as much.</summary>
internal sealed class NodeJson : IDisposable
{
    private const int PartSize = 1 << 15;

    private readonly ChunkedStream _json = new();
    private readonly ArrayBufferWriter<byte> _part = new(2 * PartSize);
    private readonly HashSet<string> _lists = [];

    /// <summary>Those since the last value.</summary>
    private readonly List<string> _newLists = [];

    /// <summary>The maps that the last row is in, from the root down, by the length of their paths.</summary>
    private readonly Stack<int> _open = [];
    private string _last = "";
    private bool _isFirst;

    /// <summary>The rows of a list, which don't come in the order of its items, and where it is.</summary>
    private List<(string Path, object? Value)>? _items;
    private string _at = "";
    private int _missing = Tree.MostMissing;

    /// <summary>In the order of their paths. One without a value marks a list.</summary>
    public void Add(string path, object? value)
    {
        if (_items is not null && IsItem(path))
        {
            _items.Add((Below(path), value));
            return;
        }

        FinishList();
        if (path.Length == 0)
            (_at, _items) = (path, [(path, value)]);
        else if (value is null)
        {
            _lists.Add(path);
            _newLists.Add(path);
        }
        else
        {
            if (OpenAllAbove(path))
                WriteMember(path[NodeRows.NameIn(_open.Peek())..], Tree.ToJson(value).ToJson());
            else
                _items =
                [
                    ("", null), .. _newLists.Where(IsItem).Select(list => (Below(list), (object?)null)),
                    (Below(path), value),
                ];
            _newLists.Clear();
        }
    }

    public Stream Finish()
    {
        FinishList();
        while (_open.Count > 0)
            Close();
        if (_json.Length + _part.WrittenCount == 0)
            Write("null");
        EndPart();
        return _json;
    }

    /// <summary>With what it has written.</summary>
    public void Dispose() => _json.Dispose();

    /// <summary>False if there is a list among them, which takes all that is below it.</summary>
    private bool OpenAllAbove(string path)
    {
        if (_open.Count == 0)
            Open(0);
        while (!NodeRows.IsBelow(path, _last.AsSpan(0, _open.Peek())))
            Close();
        _last = path;
        while (path.IndexOf('/', NodeRows.NameIn(_open.Peek())) is var end and >= 0)
        {
            WriteMember(path[NodeRows.NameIn(_open.Peek())..end], "");
            if (_lists.Contains(path[..end]))
            {
                _at = path[..end];
                return false;
            }

            Open(end);
        }

        return true;
    }

    private bool IsItem(string path) => path == _at || NodeRows.IsBelow(path, _at);

    /// <summary>The rest of a path in the list.</summary>
    private string Below(string path) => path.Length == _at.Length ? "" : path[NodeRows.NameIn(_at.Length)..];

    private void FinishList()
    {
        if (_items is not { } items)
            return;
        _items = null;
        Write(Tree.ToJson(items is [{ Value: { } single }] ? single : NodeRows.Join(items, ref _missing)).ToJson());
    }

    private void Open(int length)
    {
        Write("{");
        _open.Push(length);
        _isFirst = true;
    }

    private void Close()
    {
        Write("}");
        _open.Pop();
        _isFirst = false;
    }

    private void WriteMember(string name, string value)
    {
        if (!_isFirst)
            Write(",");
        _isFirst = false;
        Write(((JsonNode)name).ToJson());
        Write(":");
        Write(value);
    }

    private void Write(string text)
    {
        Encoding.UTF8.GetBytes(text, _part);
        if (_part.WrittenCount > PartSize)
            EndPart();
    }

    private void EndPart()
    {
        _json.Write(_part.WrittenSpan);
        _part.ResetWrittenCount();
    }
}
