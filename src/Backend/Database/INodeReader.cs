using System.Globalization;
using System.Text;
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

/// <summary>A value in the form of text, with a letter for its type: t for text, b for boolean, i for a whole number, d
/// for a double, L for a list.</summary>
public readonly ref struct NodeValue(char kind, ReadOnlySpan<char> text)
{
    private readonly ReadOnlySpan<char> _text = text;

    /// <summary>The value if it is a text; empty for any other type.</summary>
    public ReadOnlySpan<char> Text => kind == 't' ? _text : default;

    public bool IsTrue => kind == 'b' && _text is not "0";
}

/// <summary>Parses rows and passes their values to a reader.</summary>
internal sealed class RowValueReader(INodeReader reader) : IRowReader
{
    private readonly RowJsonParser _json = new();
    private char[] _path = new char[256];
    private char[] _text = new char[256];

    /// <summary>Passes a value and all below it to a reader.</summary>
    /// <param name="value">A list is announced by an empty value, and its items follow.</param>
    public static void Add(INodeReader reader, string path, object? value)
    {
        switch (value)
        {
            case string text:
                reader.Add(path, new('t', text));
                break;
            case bool flag:
                reader.Add(path, new('b', flag ? "1" : "0"));
                break;
            case long number:
                reader.Add(path, new('i', number.ToString(CultureInfo.InvariantCulture)));
                break;
            case double number:
                reader.Add(path, new('d', number.ToString(CultureInfo.InvariantCulture)));
                break;
            case IReadOnlyList<object?>:
                reader.Add(path, new('L', ""));
                break;
        }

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
            var text = json.ValueSpan;
            Grow(ref _text, text.Length);
            switch (json.TokenType)
            {
                case JsonTokenType.String:
                    reader.Add(valuePath, new('t', _text.AsSpan(0, json.CopyString(_text))));
                    break;
                case JsonTokenType.True or JsonTokenType.False:
                    reader.Add(valuePath, new('b', json.GetBoolean() ? "1" : "0"));
                    break;
                case JsonTokenType.Number:
                    var kind = json.TryGetInt64(out _) ? 'i' : 'd';
                    reader.Add(valuePath, new(kind, _text.AsSpan(0, Encoding.ASCII.GetChars(text, _text))));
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
