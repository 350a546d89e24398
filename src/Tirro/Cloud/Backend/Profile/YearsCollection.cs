using Backend;

namespace Ostra.Cloud.Firebase;

/// <summary>A collection that holds a learner's years, and is read apart from the rest of the profile.</summary>
/// <param name="Key">Of the model.</param>
/// <param name="NewReader">Takes it in as it is stored; none leaves it until somebody asks for it.</param>
public sealed record YearsCollection(string Key, Func<INodeReader>? NewReader = null)
{
    internal string Path { get; } = ProfilePaths.KeyToRtdbPath(Key);
}
