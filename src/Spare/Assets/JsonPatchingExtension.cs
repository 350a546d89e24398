using System.Globalization;

namespace Orvo.Core.Extensions;

/// <summary>Applies patches to JSON documents. Objects are merged by key, arrays by index, and everything else is
/// replaced; null changes nothing. In an object, "@replace" replaces all of it and "@remove" removes it.</summary>
public static class JsonPatchingExtension
{
    private const string ReplaceKey = "@replace";
    private const string RemoveKey = "@remove";

    /// <summary>Returns the merged document, without changing either. If the patch removes everything, the result is
    /// <see cref="JsonNode.Missing"/>.</summary>
    public static JsonNode Merge(this JsonNode document, JsonNode patch) =>
        Apply(document.DeepCopy(), patch.DeepCopy());

    public static JsonNode RemoveNulls(this JsonNode array)
    {
        for (var i = array.Count - 1; i >= 0; i--)
        {
            if (array[i].IsNull)
                array.RemoveAt(i);
        }

        return array;
    }

    private static JsonNode Apply(JsonNode document, JsonNode patch) => (patch.Kind, document.Kind) switch
    {
        (JsonKind.Missing or JsonKind.Null, _) => document,
        (JsonKind.Object, _) when patch.Has(RemoveKey) => JsonNode.Missing,
        (JsonKind.Object, JsonKind.Object) => ApplyByKey(document, patch),
        (JsonKind.Object, JsonKind.Array) => ApplyIndexedObject(document, patch),
        (JsonKind.Array, JsonKind.Array) => ApplyArray(document, patch),
        _ => patch,
    };

    private static JsonNode ApplyByKey(JsonNode document, JsonNode patch)
    {
        if (patch.Remove(ReplaceKey))
            return patch;
        foreach (var (key, value) in patch.Members)
        {
            var merged = document.Has(key) ? Apply(document[key], value) : value;
            if (document.Has(key) && (merged.IsNull || !merged.Exists))
                document.Remove(key);
            else
                document[key] = merged;
        }

        return document;
    }

    /// <summary>Merges by index. A negative one appends.</summary>
    private static JsonNode ApplyIndexedObject(JsonNode document, JsonNode patch)
    {
        foreach (var (key, value) in patch.Members)
        {
            if (int.TryParse(key, NumberStyles.Integer, CultureInfo.InvariantCulture, out var index))
                MergeItem(document, index < 0 ? document.Count : index, value);
            else
                Log.Error($"Cannot patch an array by an object with non-numeric index {key}. {document} <- {patch}");
        }

        return document.RemoveNulls();
    }

    private static JsonNode ApplyArray(JsonNode document, JsonNode patch)
    {
        for (var i = 0; i < patch.Count; i++)
            MergeItem(document, i, patch[i]);
        return document.RemoveNulls();
    }

    /// <summary>Sets an item. Removed ones stay as placeholders until all are merged, so that the indices stay
    /// valid.</summary>
    private static void MergeItem(JsonNode array, int index, JsonNode value)
    {
        while (array.Count <= index)
            array.Add(JsonNode.Null());
        var merged = Apply(array[index], value);
        array[index] = merged.Exists ? merged : JsonNode.Null();
    }
}
