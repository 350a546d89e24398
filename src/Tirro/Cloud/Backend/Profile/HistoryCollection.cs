using Backend;

namespace Ostra.Cloud.Firebase;

/// <summary>A collection that grows for years, and is read separately from the rest of the profile.</summary>
/// <param name="Key">The key under which the model stores the collection.</param>
/// <param name="CreateReader">Creates a reader that converts the stored data while it is read. If null, the collection
/// is read when it is first needed.</param>
public sealed record HistoryCollection(string Key, Func<INodeReader>? CreateReader = null)
{
    internal string Path { get; } = ProfilePaths.KeyToRtdbPath(Key);
}
