using System.Text.Json;

namespace Backend;

/// <summary>Receives the values of a node one by one, so that no tree has to be built in memory. For each map, the
/// values that aren't maps come first, then the maps inside it.</summary>
public interface INodeReader
{
    /// <param name="path">The path relative to the node.</param>
    void Add(ReadOnlySpan<char> path, NodeValue value);

    /// <summary>Called after the last value; returns the result.</summary>
    object? End();
}

/// <summary>A text or a boolean. Numbers and lists have an empty text, and the items of a list follow.</summary>
public readonly ref struct NodeValue(ReadOnlySpan<char> text, bool isTrue = false)
{
    public ReadOnlySpan<char> Text { get; } = text;

    public bool IsTrue => isTrue;
}

/// <summary>Parses rows and passes their values to a reader.</summary>
internal sealed class RowValueReader(INodeReader reader) : IRowReader
{
    private readonly RowJsonParser _json = new();
    private char[] _path = new char[256];
    private char[] _text = new char[256];

    /// <summary>Passes a value and all below it to a reader.</summary>
    public static void Add(INodeReader reader, string path, object? value)
    {
        if (value is not (null or SortedDictionary<string, object>))
            reader.Add(path, new(value as string, value is true));
        foreach (var (name, child) in Tree.Children(value))
            Add(reader, path.Length == 0 ? name : $"{path}/{name}", child);
    }

    public void Add(ReadOnlySpan<char> path, ReadOnlySpan<byte> values)
    {
        Utf8JsonReader json = new(values, new JsonReaderOptions { MaxDepth = JsonNode.MaxDepth });
        json.Read();
        var prefixLength = RowTreeBuilder.NextNameIndex(path.Length);
        Grow(ref _path, prefixLength + values.Length);
        path.CopyTo(_path);
        if (prefixLength > 0)
            _path[path.Length] = '/';
        while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
        {
            var valuePath = _path.AsSpan(0, prefixLength + json.CopyString(_path.AsSpan(prefixLength)));
            json.Read();
            switch (json.TokenType)
            {
                case JsonTokenType.String:
                    Grow(ref _text, json.ValueSpan.Length);
                    reader.Add(valuePath, new(_text.AsSpan(0, json.CopyString(_text))));
                    break;
                case JsonTokenType.True or JsonTokenType.False or JsonTokenType.Number:
                    reader.Add(valuePath, new("", json.TokenType == JsonTokenType.True));
                    break;
                default:
                    Add(reader, valuePath.ToString(), _json.Read(ref json));
                    break;
            }
        }
    }

    private static void Grow(ref char[] buffer, int minLength)
    {
        if (minLength > buffer.Length)
            Array.Resize(ref buffer, 2 * minLength);
    }
}
