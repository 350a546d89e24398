using System.Collections;
using System.Globalization;

namespace Backend;

/// <summary>Works on the values that nodes can have: text, boolean, 64-bit whole number, double, list, and map with
/// text keys. Normalised values contain neither empty maps nor null entries.</summary>
internal static class Tree
{
    /// <summary>How many names a path may have. A search for a node may look into the maps of all of them, and the
    /// program's own have less than 20.</summary>
    public const int MaxDepth = 100;

    /// <summary>How many items may be missing in a list. Without a limit, a short call with a high index could create
    /// millions of empty items.</summary>
    private const int MaxMissingItems = 1000;

    /// <summary>The order of names in a map: whole numbers by value, then texts in ordinal order.</summary>
    public static readonly IComparer<string> KeyOrder = new KeyComparer();

    public static object? Normalise(object? value) => Normalise(value, MaxDepth);

    /// <summary>Converts JSON to a value. It may be deeper than a node, since messages contain nodes.</summary>
    public static object? FromJson(JsonNode json) => Normalise(json, JsonNode.MaxDepth);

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

    /// <summary>Copies a value with all maps and lists in it.</summary>
    public static object? Copy(object? value)
    {
        switch (value)
        {
            case SortedDictionary<string, object> map:
                SortedDictionary<string, object> copy = new(KeyOrder);
                foreach (var (key, child) in map)
                    copy[key] = Copy(child) ?? child;
                return copy;
            case List<object?> list:
                return list.ConvertAll(Copy);
            default:
                return value;
        }
    }

    /// <summary>Returns the value at a path inside another value; null if there is none.</summary>
    public static object? At(object? value, ReadOnlySpan<string> path)
    {
        foreach (var name in path)
        {
            value = value switch
            {
                SortedDictionary<string, object> map => map.GetValueOrDefault(name),
                IReadOnlyList<object?> list => IsNumber(name, out var i) && i < list.Count ? list[(int)i] : null,
                _ => null,
            };
        }

        return value;
    }

    /// <summary>Returns the value of the node at a path after these writes. The given value isn't changed; only changed
    /// maps are copied, once each.</summary>
    public static object? Apply(object? value, ReadOnlySpan<string> path, IEnumerable<NodeWrite> writes)
    {
        HashSet<object> copies = new(ReferenceEqualityComparer.Instance);
        foreach (var (writePath, written) in writes)
        {
            if (NodePath.Overlap(writePath, path))
            {
                value = writePath.Length <= path.Length
                    ? At(written, path[writePath.Length..])
                    : ReplaceAt(value, writePath.AsSpan(path.Length), written, copies);
            }
        }

        return value;
    }

    public static IEnumerable<KeyValuePair<string, object>> Children(object? value)
    {
        if (value is SortedDictionary<string, object> map)
        {
            foreach (var member in map)
                yield return member;
        }
        else if (value is IReadOnlyList<object?> list)
        {
            for (var i = 0; i < list.Count; i++)
            {
                if (list[i] is { } item)
                    yield return new(i.ToString(CultureInfo.InvariantCulture), item);
            }
        }
    }

    /// <summary>Returns about how many characters a value has as JSON. Much faster than serialising it.</summary>
    public static int EstimateLength(object? value) => value is string text ? text.Length : Children(value).Aggregate(
        20, static (length, child) => length + child.Key.Length + 4 + EstimateLength(child.Value));

    public static bool AreEqual(object? first, object? second)
    {
        return ReferenceEquals(first, second) || (first, second) switch
        {
            (SortedDictionary<string, object> x, SortedDictionary<string, object> y) =>
                x.Count == y.Count
                && x.Zip(y).All(p => p.First.Key == p.Second.Key && AreEqual(p.First.Value, p.Second.Value)),
            (IReadOnlyList<object?> x, IReadOnlyList<object?> y) =>
                x.Count == y.Count && x.Zip(y).All(p => AreEqual(p.First, p.Second)),
            _ => Equals(first, second),
        };
    }

    /// <summary>Returns the map as a list, if its keys are 0, 1, 2 and so on without wide gaps; otherwise
    /// null.</summary>
    private static List<object?>? AsList(SortedDictionary<string, object> map)
    {
        List<object?> list = [];
        foreach (var (key, value) in map)
        {
            if (!IsNumber(key, out var i) || i > map.Count + MaxMissingItems)
                return null;
            while (list.Count < i)
                list.Add(null);
            list.Add(value);
        }

        return list;
    }

    /// <summary>Returns a copy of a value with another value at a path.</summary>
    /// <param name="copies">Maps that were copied already, and so can be changed in place.</param>
    private static object? ReplaceAt(object? value, ReadOnlySpan<string> path, object? inner, HashSet<object> copies)
    {
        if (path.IsEmpty)
            return inner;
        // Removing a node that doesn't exist changes nothing.
        if (inner is null && At(value, path) is null)
            return value;
        // A list that keeps its length stays one. Copying it is much faster than making a map of it.
        if (inner is not null && value is IReadOnlyList<object?> list && IsNumber(path[0], out var index)
            && index < list.Count)
        {
            List<object?> copy = [.. list];
            copy[(int)index] = ReplaceAt(copy[(int)index], path[1..], inner, copies);
            return copy;
        }

        if (value is not SortedDictionary<string, object> map || !copies.Contains(map))
        {
            map = new(KeyOrder);
            foreach (var (key, child) in Children(value))
                map[key] = child;
            copies.Add(map);
        }

        var changed = ReplaceAt(map.GetValueOrDefault(path[0]), path[1..], inner, copies);
        if (changed is null)
            map.Remove(path[0]);
        else
            map[path[0]] = changed;
        return map.Count == 0 ? null : value is IReadOnlyList<object?> ? AsList(map) ?? (object)map : map;
    }

    private static bool IsNumber(string key, out long number) =>
        long.TryParse(key, NumberStyles.None, CultureInfo.InvariantCulture, out number) &&
        (key.Length == 1 || key[0] != '0');

    private static object? Normalise(object? value, int depth)
    {
        if (depth == 0)
            throw new CloudException(CloudError.InvalidArgument, "The value is nested too deeply.");
        return value switch
        {
            null or string or bool or long => value,
            double number => double.IsFinite(number)
                ? value
                : throw new CloudException(CloudError.InvalidArgument, $"{number} can't be stored."),
            float number => Normalise((double)number, depth),
            int or short or byte or uint or sbyte or ushort => Convert.ToInt64(value, CultureInfo.InvariantCulture),
            JsonNode { Kind: JsonKind.Object } json =>
                NormaliseMap(json.Members.Select(static m => (m.Key, (object?)m.Value)), depth),
            JsonNode { Kind: JsonKind.Array } json => NormaliseList(json.Items, depth),
            JsonNode json => ToScalar(json),
            IDictionary map => NormaliseMap(map.Keys.Cast<object>().Select(k => (k.ToString() ?? "", map[k])), depth),
            IEnumerable<KeyValuePair<string, object?>> map => NormaliseMap(map.Select(m => (m.Key, m.Value)), depth),
            IEnumerable list => NormaliseList(list, depth),
            _ => throw new CloudException(CloudError.InvalidArgument, $"A {value.GetType().Name} can't be stored."),
        };
    }

    private static object? ToScalar(JsonNode json) => json.Kind switch
    {
        JsonKind.Text => json.AsText,
        JsonKind.Boolean => json.AsBool,
        JsonKind.Number =>
            long.TryParse(json.AsText, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var whole)
                ? (object)whole
                : json.AsDouble,
        _ => null,
    };

    private static SortedDictionary<string, object>? NormaliseMap(
        IEnumerable<(string Key, object? Value)> members, int depth)
    {
        SortedDictionary<string, object> map = new(KeyOrder);
        foreach (var (key, value) in members)
        {
            NodePath.Check(key);
            if (Normalise(value, depth - 1) is { } child)
                map[key] = child;
        }

        return map.Count == 0 ? null : map;
    }

    private static List<object?>? NormaliseList(IEnumerable items, int depth)
    {
        List<object?> list = [.. items.Cast<object?>().Select(i => Normalise(i, depth - 1))];
        var length = list.FindLastIndex(static i => i is not null) + 1;
        return length == 0 ? null : list[..length];
    }

    private static JsonNode ToObject(SortedDictionary<string, object> map)
    {
        var json = JsonNode.Object();
        foreach (var (key, value) in map)
            json[key] = ToJson(value);
        return json;
    }

    private sealed class KeyComparer : IComparer<string>
    {
        /// <summary>Optimised, since loading years of progress calls it a million times.</summary>
        public int Compare(string? a, string? b)
        {
            if (!BeginsAsNumber(a) && !BeginsAsNumber(b))
                return string.CompareOrdinal(a, b);
            var (isA, isB) = (IsNumber(a!, out var x), IsNumber(b!, out var y));
            return isA && isB ? x.CompareTo(y) : isA ? -1 : isB ? 1 : string.CompareOrdinal(a, b);
        }

        private static bool BeginsAsNumber(string? key) => key is [>= '0' and <= '9', ..];
    }
}
