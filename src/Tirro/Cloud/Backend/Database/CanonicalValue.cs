/*
 * Turns model values into nulls, scalars, lists and string-keyed dictionaries, and builds typed
 * values from them again. Canonicalize chooses by the value's own type, while FromCanonical is led
 * by the target type, because the stored form doesn't say which type it came from. Both work
 * recursively: FromSequence calls Canonicalize for its elements, and ToList and ToMap call
 * FromCanonical for theirs. The way back isn't always exact, since numbers inside JSON become
 * doubles. No mutable state is shared between calls, which lets ToMap read large maps in parallel.
 */
using System.Collections;
using System.Globalization;
using Orvo.Persistence;

namespace Ostra.Cloud.Firebase;

/// <summary>Converts values of the model to the form in which the cloud stores them, and back: null, scalars, lists,
/// and maps from names.</summary>
internal static class CanonicalValue
{
    /// <summary>Maps with at least this many entries are converted on all processors.</summary>
    private const int ParallelThreshold = 1000;

    /// <summary>
    /// These are the types that Canonicalize passes through unchanged. They are compared exactly,
    /// so a nullable int or an enum isn't among them and is read by the later cases of
    /// FromCanonical.
    /// </summary>
    private static readonly Type[] Scalars =
        [typeof(string), typeof(bool), typeof(int), typeof(long), typeof(float), typeof(double)];

    /// <summary>Converts a value of the model to the form in which the cloud stores it.</summary>
    public static object? Canonicalize(object? value) => value switch
    {
        null or float or double or int or long or string or bool => value,
        JsonNode json => FromJson(json),
        IJsonSerializable record => FromJson(record.Json),
        IStoredByMember record => FromJson(JsonRecord.ToJson(record)),
        IEnumerable sequence => FromSequence(sequence),
        _ => PersistenceModelBase.SerializeToString(value),
    };

    /// <summary>Converts a stored value to a type of the model. Null stays null.</summary>
    public static object? FromCanonical(object? value, Type targetType)
    {
        if (value is null)
            return null;
        // The stored number may have another width than the target, so it is converted: a long 3
        // becomes an int 3. A number that doesn't fit the target throws an OverflowException.
        if (Scalars.Contains(targetType))
            return Convert.ChangeType(value, targetType, CultureInfo.InvariantCulture);
        if (targetType == typeof(JsonNode))
            return JsonFromCanonical(value);
        if (targetType.IsAssignableTo(typeof(IJsonSerializable)))
        {
            // The type needs a public constructor without parameters, since the content is only
            // set afterwards through Json.
            var record = (IJsonSerializable)Activator.CreateInstance(targetType)!;
            record.Json = JsonFromCanonical(value);
            return record;
        }

        // The order matters. A record stored by member arrives as a dictionary just like a map, so
        // it is tested first, and a dictionary is also an IEnumerable, so it must come before
        // lists. Strings are kept out of the list case because they would be read as lists of
        // characters; they are parsed as text, which reverses the last case of Canonicalize.
        return value switch
        {
            IReadOnlyDictionary<string, object?> members when targetType.IsAssignableTo(typeof(IStoredByMember)) =>
                JsonRecord.FromJson(JsonFromCanonical(members), targetType),
            IReadOnlyDictionary<string, object?> map => ToMap(map, targetType),
            IEnumerable list and not string => ToList(list, targetType),
            _ => PersistenceModelBase.DeserializeFromString(
                Convert.ToString(value, CultureInfo.InvariantCulture) ?? "", targetType),
        };
    }

    /// <summary>
    /// Every number becomes a double, even a whole one. Names of members are kept as they are,
    /// without the escaping that ToNodeName applies to the keys of maps. Kinds that aren't listed
    /// throw.
    /// </summary>
    private static object? FromJson(JsonNode node) => node.Kind switch
    {
        JsonKind.Object => node.Members.ToDictionary(static m => m.Key, static m => FromJson(m.Value)),
        JsonKind.Array => node.Items.Select(FromJson).ToList(),
        JsonKind.Number => node.AsDouble,
        JsonKind.Text => node.AsText,
        JsonKind.Boolean => node.AsBool,
        _ => throw new InvalidDataException($"Unrecognized JSON node {node.Kind}"),
    };

    private static object FromSequence(IEnumerable sequence)
    {
        // The element type decides between list and map, so a list of key-value pairs is stored as
        // a map, too. Without a known element type, the sequence is stored as a list.
        var element = PersistenceModelBase.GetBaseTypeOfEnumerable(sequence.GetType());
        if (element is null || !IsPair(element))
            return sequence.Cast<object?>().Select(Canonicalize).ToList();
        // ToDictionary throws if two keys give the same node name, so such a map fails as a whole
        // instead of silently losing an entry.
        return sequence.Cast<object>().Select(PersistenceModelBase.EraseKeyValuePair)
            .ToDictionary(static p => ToNodeName(p.Key ?? ""), static p => Canonicalize(p.Value));
    }

    /// <summary>Converts a map's key to the name of a node. Slashes are replaced, since a single one would make the
    /// cloud refuse the whole map.</summary>
    public static string ToNodeName(string key) =>
        ProfilePaths.EscapeKey(key).Replace("/", "%2f", StringComparison.Ordinal);

    private static bool IsPair(Type type) =>
        type.IsGenericType && type.GetGenericTypeDefinition() == typeof(KeyValuePair<,>);

    /// <summary>
    /// Builds JSON from the stored form. Strings and dictionaries are also IEnumerable, so their
    /// cases have to stay above the one for lists. Null matches no case and throws, also when it is
    /// nested in a list or map; FromCanonical returns earlier for a null at the top.
    /// </summary>
    private static JsonNode JsonFromCanonical(object? value)
    {
        switch (value)
        {
            case string text:
                return text;
            case bool flag:
                return flag;
            case int or long:
                return Convert.ToInt64(value);
            case float or double:
                return Convert.ToDouble(value);
            case IReadOnlyDictionary<string, object?> map:
                var json = JsonNode.Object();
                foreach (var (name, member) in map)
                    json[name] = JsonFromCanonical(member);
                return json;
            case IEnumerable list:
                return JsonNode.Array(list.Cast<object?>().Select(JsonFromCanonical));
            default:
                throw new InvalidDataException($"Unknown JSON field type {value?.GetType()}");
        }
    }

    /// <summary>Converts a list. Elements of a wrong type are left out.</summary>
    private static object? ToList(IEnumerable stored, Type targetType)
    {
        var element = PersistenceModelBase.GetBaseTypeOfEnumerable(targetType)
            ?? throw new InvalidDataException($"A list is stored for a {targetType}.");
        // The element type is known only at run time, so the list is created by reflection and
        // filled through the untyped IList, which checks each element's type in Add.
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(element))!;
        foreach (var item in stored)
        {
            var value = FromCanonical(item, element);
            try
            {
                // Add throws an ArgumentException for an element that the list can't hold, such as
                // null in a list of int. That element is logged and skipped, and later ones move
                // up.
                list.Add(value);
            }
            catch (ArgumentException error)
            {
                Log.Error($"Could not deserialize {item} in {targetType}: {error}");
            }
        }

        return PersistenceModelBase.ImplicitConversionUsingReflection(list, targetType);
    }

    private static object? ToMap(IReadOnlyDictionary<string, object?> stored, Type targetType)
    {
        if (PersistenceModelBase.GetBaseTypeOfEnumerable(targetType) is not { } pair || !IsPair(pair))
            throw new InvalidDataException($"A map is stored for a {targetType}.");
        var keyType = pair.GetGenericArguments()[0];
        var valueType = pair.GetGenericArguments()[1];
        var map = (IDictionary)Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(keyType, valueType))!;
        // A map among scalar values can only come from a key with slashes.
        var hasScalarValues = !valueType.IsAssignableTo(typeof(IEnumerable)) && valueType != typeof(JsonNode)
            && !valueType.IsAssignableTo(typeof(IJsonSerializable));
        var entries = stored.ToArray();
        // Each entry fills only its own slot, so the parallel loop needs no lock and the order of
        // the entries is kept. From 1000 entries on, FromCanonical runs on several threads, so
        // constructors and Json setters of the value type must tolerate that.
        var results = new IEnumerable<(string Key, object? Value)>[entries.Length];
        if (entries.Length < ParallelThreshold)
        {
            for (var i = 0; i < entries.Length; i++)
                results[i] = Read("", entries[i]);
        }
        else
        {
            // Large maps hold years of progress, and the learner waits until they are read.
            Parallel.For(0, entries.Length, i => results[i] = Read("", entries[i]));
        }

        // Merging happens on one thread, as a Dictionary can't be written concurrently. If a key
        // occurs twice, the first in stored order wins.
        foreach (var (key, value) in results.SelectMany(static found => found))
        {
            if (!map.Contains(key))
                map.Add(key, value);
            else
                Log.Error($"There are two of [{key}, {value}] in map<{keyType},{valueType}>.");
        }

        return PersistenceModelBase.ImplicitConversionUsingReflection(map, targetType);

        // A key with slashes is stored as nodes within nodes. An entry that can't be read is left out.
        IEnumerable<(string Key, object? Value)> Read(string prefix, KeyValuePair<string, object?> entry)
        {
            try
            {
                // Passing the name through the key type and back rejects names that the type can't
                // parse: the exception drops this entry only.
                var key = prefix + PersistenceModelBase.SerializeToString(
                    PersistenceModelBase.DeserializeFromString(ProfilePaths.UnescapeKey(entry.Key), keyType));
                // With int values, an entry a that holds {b: {c: 1}} is read with the prefixes "",
                // "a/" and "a/b/", and gives the key "a/b/c" with the value 1. Nested entries are
                // read lazily, while the results are merged, and each nested Read catches its own
                // errors.
                return hasScalarValues && entry.Value is IReadOnlyDictionary<string, object?> inner
                    ? inner.SelectMany(nested => Read(key + "/", nested))
                    : [(key, FromCanonical(entry.Value, valueType))];
            }
            catch (Exception error)
            {
                Log.Error($"Could not deserialize [{entry.Key}, {entry.Value}] in map<{keyType},{valueType}>: {error}");
                return [];
            }
        }
    }
}
