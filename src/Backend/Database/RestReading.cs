using System.Globalization;
using System.Text.Json;

namespace Backend;

/// <summary>Reads a map, perhaps without one of its nodes that holds more than all others, on a connection and a thread
/// of its own. It may begin before anybody needs it: what is written meanwhile is heard.</summary>
internal sealed class RestReading
{
    private readonly Func<object?> _read;
    private readonly string[] _path, _leftOut;
    private readonly string _without;
    private readonly List<NodeWrite> _since = [];
    private Task<object?> _reading;

    /// <param name="without">The path of that node, from the map; empty if all is read.</param>
    public RestReading(CloudFile cloud, string instance, string[] path, string without)
    {
        (_path, _without, _leftOut) = (path, without, [.. path, .. NodePath.Split(without)]);
        _read = () =>
        {
            using var another = cloud.OpenAnother();
            return Read(another, instance, NodePath.Join(path) + "/", without);
        };
        _reading = Task.Run(_read);
    }

    /// <summary>Nobody has asked for it yet.</summary>
    public bool IsAhead { get; set; }

    public bool IsOf(string[] other, string rest) => other.AsSpan().SequenceEqual(_path) && rest == _without;

    /// <summary>What was read may have this already, and is the same with it.</summary>
    public void Hear(IReadOnlyList<NodeWrite> writes) => _since.AddRange(writes.Where(
        write => NodePath.Touch(write.Path, _path)
            && !(_without.Length > 0 && write.Path.AsSpan().StartsWith(_leftOut))));

    /// <summary>Too much was written to hear it one by one.</summary>
    public void BeginAnew()
    {
        _since.Clear();
        _reading = Task.Run(_read);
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
                return Tree.After(value, _path, _since);
        }
    }

    /// <summary>As one text, for to ask for each value by itself takes longer than all the rest.</summary>
    private static object? Read(CloudFile file, string instance, string above, string without)
    {
        var left = above + without;
        // Names that begin like that one and go on come before and after what is below it. None has a control
        // character.
        (string From, string To)[] parts = without.Length == 0 ? [(above, above[..^1] + "0")]
            : [(above, left), (left + '\u0001', left + "/"), (left + "0", above[..^1] + "0")];
        var begin = above.EnumerateRunes().Count() + 1L;
        NodeRows all = new();
        foreach (var rows in file.Read(() => Array.ConvertAll(parts, part => file.Rows(
            """
            SELECT json_group_array(json_array(place, kind, value)) FROM (
                SELECT substr(path, $4) AS place, kind, value FROM nodes
                WHERE instance = $1 AND path >= $2 AND path < $3 ORDER BY path)
            """,
            static row => row.GetFieldValue<byte[]>(0), instance, part.From, part.To, begin)[0])))
            Add(rows, all);
        return all.End();
    }

    private static void Add(byte[] rows, NodeRows all)
    {
        Utf8JsonReader json = new(rows);
        var path = new char[256];
        json.Read();
        while (json.Read() && json.TokenType == JsonTokenType.StartArray)
        {
            json.Read();
            if (json.ValueSpan.Length > path.Length)
                path = new char[2 * json.ValueSpan.Length];
            var length = json.CopyString(path);
            json.Read();
            var kind = json.ValueSpan[0];
            json.Read();
            all.Add(path.AsSpan(0, length), ValueOf((char)kind, json));
            json.Read();
        }
    }

    private static object? ValueOf(char kind, in Utf8JsonReader json) => kind switch
    {
        't' => json.GetString(),
        'b' => !json.ValueSpan.SequenceEqual("0"u8),
        'i' => long.Parse(json.ValueSpan, CultureInfo.InvariantCulture),
        'd' => double.Parse(json.ValueSpan, CultureInfo.InvariantCulture),
        _ => null,
    };
}
