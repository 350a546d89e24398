/*
 * Converts incoming data into one normal form of plain values, and reads, changes, compares and
 * writes out values in that form. Normalise and FromJson call each other through Map and List
 * until the nested data is converted; the other methods expect their result, with maps sorted by
 * KeyOrder. With builds new maps along a path and leaves the old value as it was, so unchanged
 * branches are shared between both and must not be modified in place.
 */
using System.Globalization;

namespace Backend;

/// Values as the database knows them: text, boolean, 64-bit whole number, double, list, and map with text keys.
/// What was written comes back in kind; empty maps and missing values vanish.
internal static class Tree
{
    /// Whole numbers by value, then texts by ordinal.
    public static readonly IComparer<string> KeyOrder = Comparer<string>.Create(static (a, b) =>
    {
        // Numbers come first, so "2" sorts before "10", and "10" before "a". "01" counts as text,
        // which keeps two different keys from comparing as equal.
        var (isA, isB) = (IsNumber(a, out var x), IsNumber(b, out var y));
        return isA && isB ? x.CompareTo(y) : isA ? -1 : isB ? 1 : string.CompareOrdinal(a, b);
    });

    /// <summary>
    /// The order of the cases matters: text and JSON nodes have to be caught before the general
    /// case for sequences.
    /// </summary>
    public static object? Normalise(object? value) => value switch
    {
        null or string or bool or long or double => value,
        int or short or byte or uint or sbyte or ushort => Convert.ToInt64(value, CultureInfo.InvariantCulture),
        float number => (double)number,
        JsonNode json => FromJson(json),
        System.Collections.IDictionary map => Map(map.Keys.Cast<object>().Select(k => (k.ToString()!, map[k]))),
        IEnumerable<KeyValuePair<string, object?>> map => Map(map.Select(m => (m.Key, m.Value))),
        System.Collections.IEnumerable list => List(list),
        _ => throw new CloudException(CloudError.InvalidArgument, $"A {value.GetType().Name} can't be stored."),
    };

    /// <summary>
    /// A number's spelling decides its kind: 5 becomes a long, but 5.0 and 5e0 become doubles.
    /// </summary>
    public static object? FromJson(JsonNode json) => json.Kind switch
    {
        JsonKind.Object => Map(json.Members.Select(m => (m.Key, (object?)m.Value))),
        JsonKind.Array => List(json.Items),
        JsonKind.Text => json.AsText,
        JsonKind.Boolean => json.AsBool,
        JsonKind.Number => json.AsText.AsSpan().IndexOfAny(".eE") >= 0 ? json.AsDouble : (object)json.AsLong,
        _ => null,
    };

    public static JsonNode ToJson(object? value) => value switch
    {
        string text => text,
        bool flag => flag,
        long number => number,
        double number => number,
        IReadOnlyList<object?> list => JsonNode.Array(list.Select(ToJson)),
        SortedDictionary<string, object> map => ToObject(map),
        _ => JsonNode.Null(),
    };

    /// The value at a path inside another value.
    public static object? At(object? value, ReadOnlySpan<string> path)
    {
        // A missing name, an index past the end or a step into a plain value gives null, which
        // then lasts for the rest of the path. An empty path returns the value itself.
        foreach (var name in path)
            value = value switch
            {
                SortedDictionary<string, object> map => map.GetValueOrDefault(name),
                IReadOnlyList<object?> list => IsNumber(name, out var i) && i < list.Count ? list[(int)i] : null,
                _ => null,
            };
        return value;
    }

    /// A copy of the value with another one at the path.
    public static object? With(object? value, ReadOnlySpan<string> path, object? inner)
    {
        if (path.IsEmpty)
            return inner;
        SortedDictionary<string, object> map = new(KeyOrder);
        // A plain value has no children, so writing below it replaces it with a map.
        foreach (var (key, child) in Children(value))
            map[key] = child;
        var changed = With(map.GetValueOrDefault(path[0]), path[1..], inner);
        // Removing the last child makes this level null too, so emptied parents vanish all the way
        // up.
        if (changed is null)
            map.Remove(path[0]);
        else
            map[path[0]] = changed;
        // A list stays one if its keys allow: writing "3" into a list of two gives four items, the
        // third null, while writing "x" turns it into a map with the keys 0, 1 and x.
        return map.Count == 0 ? null : value is IReadOnlyList<object?> ? AsList(map) ?? (object)map : map;
    }

    /// <summary>
    /// Null items of a list are skipped, but the others keep their index as name.
    /// </summary>
    public static IEnumerable<KeyValuePair<string, object>> Children(object? value)
    {
        if (value is SortedDictionary<string, object> map)
            foreach (var member in map)
                yield return member;
        else if (value is IReadOnlyList<object?> list)
            for (var i = 0; i < list.Count; i++)
                if (list[i] is { } item)
                    yield return new(i.ToString(CultureInfo.InvariantCulture), item);
    }

    /// <summary>
    /// Sorted maps can be compared pair by pair. The kind counts: a long 1 differs from a double 1,
    /// and a list from a map with the same children.
    /// </summary>
    public static bool Same(object? a, object? b) => (a, b) switch
    {
        (SortedDictionary<string, object> x, SortedDictionary<string, object> y) =>
            x.Count == y.Count && x.Zip(y).All(p => p.First.Key == p.Second.Key && Same(p.First.Value, p.Second.Value)),
        (IReadOnlyList<object?> x, IReadOnlyList<object?> y) => x.Count == y.Count && x.Zip(y).All(p => Same(p.First, p.Second)),
        _ => Equals(a, b),
    };

    /// The map as a list, if its keys are 0, 1, 2 and so on.
    public static List<object?>? AsList(SortedDictionary<string, object> map)
    {
        List<object?> list = [];
        foreach (var (key, value) in map)
        {
            // Relies on ascending keys. Gaps are filled with nulls, up to 1000 at a time, so that
            // one huge index can't allocate a huge list: after key 0, 1001 is accepted and 1002 is
            // not.
            if (!IsNumber(key, out var i) || i > list.Count + 1000)
                return null;
            while (list.Count < i)
                list.Add(null);
            list.Add(value);
        }

        return list;
    }

    /// <summary>
    /// Accepts only digits without a leading zero, so signs, spaces and numbers beyond 64 bits make
    /// a key text. An empty key fails to parse before its first character is read.
    /// </summary>
    private static bool IsNumber(string key, out long number) =>
        long.TryParse(key, NumberStyles.None, CultureInfo.InvariantCulture, out number) && (key.Length == 1 || key[0] != '0');

    private static SortedDictionary<string, object>? Map(IEnumerable<(string Key, object? Value)> members)
    {
        SortedDictionary<string, object> map = new(KeyOrder);
        foreach (var (key, value) in members)
        {
            NodePath.Check(key);
            // A null doesn't remove an earlier value if two keys have the same text; otherwise the
            // later one wins.
            if (Normalise(value) is { } child)
                map[key] = child;
        }

        return map.Count == 0 ? null : map;
    }

    private static List<object?>? List(System.Collections.IEnumerable items)
    {
        List<object?> list = [.. items.Cast<object?>().Select(Normalise)];
        // Nulls between items stay, since they hold the indexes of those that follow. An empty
        // list vanishes like one with only nulls.
        return list.TrueForAll(i => i is null) ? null : list;
    }

    private static JsonNode ToObject(SortedDictionary<string, object> map)
    {
        var json = JsonNode.Object();
        foreach (var (key, value) in map)
            json[key] = ToJson(value);
        return json;
    }
}
