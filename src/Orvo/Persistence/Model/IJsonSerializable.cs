namespace Orvo.Persistence;

/// <summary>A value with a JSON format of its own. It needs a constructor without parameters.</summary>
public interface IJsonSerializable
{
    JsonNode Json { get; set; }
}

/// <summary>Marks a plain record whose members are stored one by one in the cloud. If two devices have changed different
/// members, both changes are kept.</summary>
public interface IStoredByMember;

/// <summary>An added or changed entry of an <see cref="IAppendableJson"/>: its path in the value's JSON, and its
/// content before, which is null for a new entry.</summary>
public readonly record struct AppendedEntry(string Path, JsonNode? Before, JsonNode Content);

/// <summary>A value that grows over the years, such as a history. Stores write only what was added.</summary>
public interface IAppendableJson : IJsonSerializable
{
    /// <summary>Returns the entries that were added since an older value, and the older value's last entry if that has
    /// changed. Returns null if anything else has changed, so that the whole value must be written.</summary>
    IEnumerable<AppendedEntry>? AddedSince(IAppendableJson older);

    /// <summary>Sets the function that reads the stored entries. It is only called when they are first used, on the
    /// thread that uses them.</summary>
    /// <param name="read">The function, which returns null if the entries can't be read now.</param>
    void SetLazySource(Func<JsonNode?> read);
}
