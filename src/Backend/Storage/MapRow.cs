using System.Text.Json;

namespace Backend;

/// <summary>A row of the table in which all nodes are stored. A node with children is called a map. Its row contains
/// the children that aren't maps themselves, as a JSON object; each inner map has a row of its own. A large map is
/// split into several rows, in the order of its names.</summary>
/// <param name="Path">The tree's name and the map's path, with a "/" at the end. Without the "/", "a-b" would sort
/// between "a" and the nodes below it. If the map has several rows, a separator and the row's first name follow in all
/// but the first.</param>
internal sealed record MapRow(string Path, SortedDictionary<string, object> Values)
{
    /// <summary>Separates a map's path from a row's first name. It sorts before all characters of names, so that a
    /// map's own rows come before its inner maps.</summary>
    private const char NameSeparator = '\u0001';

    /// <summary>The length in characters from which a row is split. Each change writes a whole row, and SQLite stores
    /// longer ones in pages of their own.</summary>
    private const int MaxLength = 800;

    /// <summary>The length of the values in the database, in bytes; 0 for a new row.</summary>
    public int StoredLength { get; init; }

    public string FirstName => FirstNameOf(Path);

    /// <summary>Returns the path of a map's first row.</summary>
    public static string PathOf(ReadOnlySpan<string> names) => NodePath.Join(names) + "/";

    /// <summary>Returns the path of the row of a map that begins with a name.</summary>
    public static string PathOf(string map, string firstName) => map + NameSeparator + firstName;

    /// <summary>Returns the name with which a row begins; empty for a map's first row.</summary>
    public static string FirstNameOf(string path) => path[(path.LastIndexOf('/') + 1)..].TrimStart(NameSeparator);

    /// <summary>Returns the first name of the row after another one; empty if it belongs to another map.</summary>
    public static ReadOnlySpan<byte> NextNameOf(ReadOnlySpan<byte> path, ReadOnlySpan<byte> nextPath)
    {
        var map = path[..(path.LastIndexOf((byte)'/') + 1)];
        return nextPath.StartsWith(map) && nextPath[map.Length..] is [(byte)NameSeparator, .. var name] ? name : [];
    }

    /// <summary>Returns the path of the first row of the same map.</summary>
    public static string MapPathOf(string path) => path[..(path.LastIndexOf('/') + 1)];

    /// <summary>Returns the path of a row's map relative to a map above it.</summary>
    public static string RelativeMapPath(string path, string ancestor) =>
        MapPathOf(path)[ancestor.Length..].TrimEnd('/');

    /// <summary>Returns the lowest path after the given one.</summary>
    public static string PathAfter(string path) => path + NameSeparator;

    /// <summary>Returns the lowest path after a map and all its inner maps: "0" is the character after "/".</summary>
    public static string EndOfMap(string map) => map[..^1] + "0";

    /// <summary>Returns the lowest path after a map's own rows, where its inner maps begin.</summary>
    public static string EndOfValues(string map) => map + (char)(NameSeparator + 1);

    public static SortedDictionary<string, object> Parse(ReadOnlySpan<byte> json)
    {
        SortedDictionary<string, object> values = new(Tree.KeyOrder);
        new RowJsonParser().AddTo(values, json);
        return values;
    }

    public string ToJson() => TreeWriter.ToText(Values);

    /// <summary>Returns all rows for a map with its inner maps.</summary>
    /// <param name="path">The path of the first row.</param>
    public static IEnumerable<MapRow> CreateRows(string path, SortedDictionary<string, object> map)
    {
        SortedDictionary<string, object> values = new(Tree.KeyOrder);
        foreach (var (name, value) in map)
        {
            if (value is not SortedDictionary<string, object>)
                values[name] = value;
        }

        foreach (var row in new MapRow(path, values).Split())
            yield return row;
        foreach (var (name, value) in map)
        {
            if (value is SortedDictionary<string, object> inner)
            {
                foreach (var row in CreateRows($"{path}{name}/", inner))
                    yield return row;
            }
        }
    }

    /// <summary>Returns the row itself, several if it is too long, or none if it has no values.</summary>
    public IEnumerable<MapRow> Split()
    {
        if (Values.Count == 0)
            yield break;
        if (Tree.EstimateLength(Values) <= MaxLength)
        {
            yield return this;
            yield break;
        }

        var map = MapPathOf(Path);
        MapRow part = new(Path, new(Tree.KeyOrder));
        var length = 0;
        foreach (var (name, value) in Values.OrderBy(static v => v.Key, NodePath.StoredOrder))
        {
            var valueLength = name.Length + Tree.EstimateLength(value);
            // Leave some room, so that the next change doesn't split the row again.
            if (length > 0 && length + valueLength > MaxLength * 3 / 4)
            {
                yield return part;
                part = new(PathOf(map, name), new(Tree.KeyOrder));
                length = 0;
            }

            part.Values[name] = value;
            length += valueLength;
        }

        yield return part;
    }
}

/// <summary>Parses the values of rows. Short texts that thousands of rows repeat are created once.</summary>
internal sealed class RowJsonParser
{
    private const int MaxSharedLength = 40;

    private readonly string?[] _recent = new string?[256];

    public void AddTo(SortedDictionary<string, object> map, ReadOnlySpan<byte> json)
    {
        Utf8JsonReader reader = new(json, new JsonReaderOptions { MaxDepth = JsonNode.MaxDepth });
        reader.Read();
        AddTo(map, ref reader);
    }

    public object? Read(ref Utf8JsonReader json)
    {
        switch (json.TokenType)
        {
            case JsonTokenType.String:
                return ReadText(ref json);
            case JsonTokenType.Number:
                return json.TryGetInt64(out var whole) ? (object)whole : json.GetDouble();
            case JsonTokenType.True or JsonTokenType.False:
                return json.GetBoolean();
            case JsonTokenType.StartArray:
                List<object?> list = [];
                while (json.Read() && json.TokenType != JsonTokenType.EndArray)
                    list.Add(Read(ref json));
                return list;
            case JsonTokenType.StartObject:
                SortedDictionary<string, object> map = new(Tree.KeyOrder);
                AddTo(map, ref json);
                return map;
            default:
                return null;
        }
    }

    private void AddTo(SortedDictionary<string, object> map, ref Utf8JsonReader json)
    {
        while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
        {
            var name = ReadText(ref json);
            json.Read();
            if (Read(ref json) is { } value)
                map[name] = value;
        }
    }

    private string ReadText(ref Utf8JsonReader json)
    {
        var text = json.ValueSpan;
        if (text.Length is 0 or > MaxSharedLength)
            return json.GetString()!;
        // A quick hash. Texts with the same one only replace each other.
        ref var recent = ref _recent[(text.Length + 7 * text[0] + 31 * text[^1] + 61 * text[text.Length / 2]) % 256];
        if (recent is null || !json.ValueTextEquals(recent))
            recent = json.GetString()!;
        return recent;
    }
}
