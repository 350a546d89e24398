namespace Orvo.Persistence;

/// <summary>A value with a JSON format of its own. It needs a constructor without parameters.</summary>
public interface IJsonSerializable
{
    JsonNode Json { get; set; }
}

/// <summary>An added or changed entry, with its path and its previous content, which is null for a new one.</summary>
public readonly record struct AppendedEntry(string Path, JsonNode? Before, JsonNode Content);

/// <summary>A value that grows over the years, so that stores only write what was added.</summary>
public interface IAppendableJson : IJsonSerializable
{
    /// <summary>Returns the entries that were added since an older value, and the last one before if it has changed.
    /// Returns null if anything else has changed.</summary>
    IEnumerable<AppendedEntry>? AddedSince(IAppendableJson older);

    /// <summary>Sets the source of the stored entries, which are read on first use, on the thread of the
    /// caller.</summary>
    /// <param name="read">Returns null if the entries can't be read now.</param>
    void SetLazySource(Func<JsonNode?> read);
}
