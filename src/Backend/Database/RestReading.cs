using System.Data.Common;
using System.Text;

namespace Backend;

/// <summary>What is read of a map.</summary>
/// <param name="Without">Paths from the map, each in a line of its own: nodes that hold more than all others.</param>
/// <param name="NewReader">Takes it in; none makes a value of it, as the database knows them.</param>
internal sealed record RestQuery(string Path, string Without, Func<INodeReader>? NewReader);

/// <summary>Reads a map on a connection and a thread of its own. It may begin before anybody needs it: what is written
/// meanwhile is heard.</summary>
internal sealed class RestReading
{
    /// <summary>Nobody keeps more for somebody who may never ask.</summary>
    private const int MostHeardAhead = 1000;

    private readonly Func<Task<object?>> _read;
    private readonly RestQuery _query;
    private readonly string[] _path;
    private readonly string[][] _leftOut;
    private readonly List<NodeWrite> _since = [];
    private Task<object?> _reading;

    public RestReading(CloudFile cloud, string instance, RestQuery query)
    {
        (_query, _path) = (query, NodePath.Split(query.Path));
        var without = query.Without.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        _leftOut = Array.ConvertAll(without, left => (string[])[.. _path, .. NodePath.Split(left)]);
        _read = () => cloud.DoAside(file => Read(
            file, instance, NodePath.Join(_path) + "/", without, query.NewReader?.Invoke() ?? new NodeRows()));
        _reading = _read();
    }

    /// <summary>Nobody has asked for it yet.</summary>
    public bool IsAhead { get; set; }

    public bool IsOf(RestQuery other) => other == _query;

    /// <summary>What was read may have this already, and is the same with it. False if it is of no use any more:
    /// nothing is read a second time before somebody asks for it.</summary>
    public bool Hear(IReadOnlyList<NodeWrite> writes)
    {
        var before = _since.Count;
        _since.AddRange(writes.Where(write => NodePath.Touch(write.Path, _path)
            && !Array.Exists(_leftOut, left => write.Path.AsSpan().StartsWith(left))));
        // Only a value can be written to.
        var isOld = _since.Count > before && _query.NewReader is not null;
        if (IsAhead)
            return !isOld && _since.Count <= MostHeardAhead;
        if (isOld)
            BeginAnew();
        return true;
    }

    /// <summary>Too much was written to hear it one by one.</summary>
    public void BeginAnew()
    {
        _since.Clear();
        _reading = _read();
    }

    /// <param name="catchUp">Lets this hear all that was written so far.</param>
    public async Task<object?> EndAsync(Action catchUp)
    {
        while (true)
        {
            var reading = _reading;
            var value = await reading;
            catchUp();
            if (reading == _reading)
                return _since.Count == 0 ? value : Tree.After(value, _path, _since);
        }
    }

    private static object? Read(CloudFile file, string instance, string above, string[] without, INodeReader reader)
    {
        var (path, value, begin) = (new char[256], new char[256], Encoding.UTF8.GetByteCount(above));
        file.Read(() =>
        {
            foreach (var (from, to) in Parts(above, without))
                file.Each("""
                    SELECT path, kind, value FROM nodes
                    WHERE instance = $1 AND path >= $2 AND path < $3 ORDER BY path
                    """, Add, instance, from, to);
            return true;
        });
        return reader.End();

        // Years have hundreds of thousands of values: each is handed on as it lies in the file.
        void Add(DbDataReader row)
        {
            var name = Text(row.Utf8(0)[begin..], ref path);
            reader.Add(name, new((char)row.Utf8(1)[0], Text(row.Utf8(2), ref value)));
        }
    }

    /// <summary>The ranges between what is left out. None of that lies in or begins like another.</summary>
    private static IEnumerable<(string From, string To)> Parts(string above, string[] without)
    {
        var from = above;
        foreach (var left in without.Select(path => above + path).Order(StringComparer.Ordinal))
        {
            yield return (from, left);
            // Names that begin like that one and go on come before and after what is below it. None has a control
            // character.
            yield return (left + '\u0001', left + "/");
            from = left + "0";
        }

        yield return (from, above[..^1] + "0");
    }

    private static ReadOnlySpan<char> Text(ReadOnlySpan<byte> stored, ref char[] room)
    {
        if (stored.Length > room.Length)
            room = new char[2 * stored.Length];
        return room.AsSpan(0, Encoding.UTF8.GetChars(stored, room));
    }
}
