using Backend;
using Orvo.Core.Extensions.Promise;
using Orvo.Persistence;

namespace Ostra.Cloud.Firebase;

/// <summary>Stores members of the model in the learner's profile. The profile is read once, as a whole.</summary>
/// <param name="isProfile">Whether members with the policy <see cref="PersistencePolicy.UserProfile"/> are stored here,
/// or those with <see cref="PersistencePolicy.Cloud"/>.</param>
/// <param name="historyCollections">Collections that are read separately.</param>
public sealed class FirebaseModelPersistence(
    DatabaseReference profileReference, bool isProfile = true,
    IReadOnlyList<HistoryCollection>? historyCollections = null)
    : PersistenceModelBase, IPersistenceModel
{
    /// <summary>The profile, without the collections that are read separately or that the model holds
    /// already.</summary>
    private Task<DataSnapshot> _profileData =
        profileReference.GetCachedValueAsync(historyCollections?.Select(static collection => collection.Path).ToList());

    /// <summary>The values written since the profile was read, by path.</summary>
    private readonly Dictionary<string, object?> _lastWritten = [];

    /// <summary>The paths of collections that are stored by entry.</summary>
    private readonly HashSet<string> _collectionPaths = [];

    public override PersistencePolicy Policy => isProfile ? PersistencePolicy.UserProfile : PersistencePolicy.Cloud;

    /// <summary>Whether the profile was read without a network, and the cloud has a different one. Completes once the
    /// cloud has answered.</summary>
    public async Task<bool> IsOutdatedAsync() =>
        !(await AwaitProfile()).IsFresh && await profileReference.RefreshAsync();

    public override bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType) => policy == Policy;

    /// <summary>Starts to write a value, and doesn't wait for it.</summary>
    public override void Serialize(string key, object? value)
    {
        var path = ProfilePaths.KeyToRtdbPath(key);
        WarnOfConflict(path);
        SerializeCanonical(path, CanonicalValue.Canonicalize(value));
    }

    /// <summary>Writes a value that has changed. Of collections only the changed entries are written.</summary>
    public void SerializeChange(string key, object? before, object? value)
    {
        var path = ProfilePaths.KeyToRtdbPath(key);
        if (!_collectionPaths.Contains(path))
        {
            Serialize(key, value);
        }
        else if (CollectionChanges.Between(before, value) is { } changes)
        {
            foreach (var (name, lastValue, content) in changes)
            {
                Stage.GetState<ProfileWriter>().Write(
                    profileReference.Child($"{path}/{name}"), lastValue, content, isEntry: true);
            }
        }
        else
        {
            Stage.GetState<ProfileWriter>().Write(
                profileReference.Child(path), CanonicalValue.Canonicalize(before), CanonicalValue.Canonicalize(value));
        }

        // Only after the write: the first one stores the whole collection, in its current form, later ones only
        // entries.
        if (CollectionChanges.IsCollection(value) && _collectionPaths.Add(path))
            _lastWritten.Remove(path);
    }

    public override Promise<object?> Deserialize(string key, Type fieldType) =>
        Read(key, fieldType).PromiseOnMainThread();

    /// <summary>Frees the stored form of a collection, which would otherwise take memory twice.</summary>
    public void ReleaseStoredValue(string key)
    {
        var path = ProfilePaths.KeyToRtdbPath(key);
        if (_collectionPaths.Contains(path))
            _profileData = Task.FromResult(_profileData.Result.Without(path));
    }

    /// <summary>Logs a warning if an entry "a/b" replaces an entry "a", since keys with slashes are stored as nested
    /// nodes.</summary>
    private void WarnOfConflict(string path)
    {
        if (!_profileData.IsCompletedSuccessfully)
            return;
        for (var end = path.LastIndexOf('/'); end > 0; end = path.LastIndexOf('/', end - 1))
        {
            if (_profileData.Result.Child(path[..end]) is { Exists: true, HasChildren: false })
                Log.Warning($"[Profile] \"{path}\" takes the place of \"{path[..end]}\".");
        }
    }

    private void SerializeCanonical(string path, object? value)
    {
        if (!_lastWritten.TryGetValue(path, out var lastValue) && _profileData.IsCompletedSuccessfully)
            lastValue = _profileData.Result.Child(path).Value;
        _lastWritten[path] = value;
        Stage.GetState<ProfileWriter>().Write(profileReference.Child(path), lastValue, value);
    }

    /// <summary>Reads and converts a value, on other threads where it is large.</summary>
    private async Task<object?> Read(string key, Type type)
    {
        if (historyCollections?.FirstOrDefault(collection => collection.Key == key) is { } history
            && await ReadHistory(history, type) is { } collection)
        {
            _collectionPaths.Add(history.Path);
            return collection;
        }

        if (await FindOrMigrateNode(key) is not { } node)
            return null;
        var (value, isStoredByEntries) = await Task.Run(() =>
        {
            var stored = node.SharedValue;
            var read = CanonicalValue.FromCanonical(stored, type);
            return (read, CollectionChanges.IsStoredByEntries(stored, read));
        });
        if (isStoredByEntries)
            _collectionPaths.Add(ProfilePaths.KeyToRtdbPath(key));
        return value;
    }

    /// <summary>Reads a collection that is stored separately. Null if it isn't, or is stored in an older
    /// form.</summary>
    private async Task<object?> ReadHistory(HistoryCollection collection, Type type)
    {
        var profile = await AwaitProfile();
        var isSeparate = profile.ExcludedPaths.Contains(collection.Path);
        var node = profileReference.Child(collection.Path);
        if (collection.CreateReader is { } createReader)
        {
            return isSeparate ? await AwaitAnswer(node.ReadCachedAsync(createReader))
                : await Task.Run(() => profile.Child(collection.Path).ReadWith(createReader()));
        }

        if (!isSeparate || profile.Child(ProfilePaths.KeyToRtdbPath(collection.Key, PathEncodingScheme.v1)).Exists)
            return null;
        var lazyValue = (IAppendableJson)Activator.CreateInstance(type)!;
        lazyValue.SetLazySource(() =>
        {
            try
            {
                // Blocks, since the caller needs the value now. The profile's copy on this device contains it.
                var stored = Task.Run(() => node.GetCachedValueAsync([], isCurrent: true)).GetAwaiter().GetResult();
                return CanonicalValue.FromCanonical(stored.SharedValue, typeof(JsonNode)) as JsonNode
                    ?? JsonNode.Object();
            }
            catch (Exception error)
            {
                // The stored entries aren't lost, since only new ones are written.
                Log.Error($"[Profile] {collection.Key} can't be read: {error.Message}");
                return null;
            }
        });
        return lazyValue;
    }

    /// <summary>Finds the node of a value. One at a path of earlier versions is copied to the current path, and then
    /// removed.</summary>
    private async Task<DataSnapshot?> FindOrMigrateNode(string key)
    {
        var profile = await AwaitProfile();
        var path = ProfilePaths.KeyToRtdbPath(key);
        var currentNode = profile.ExcludedPaths.Contains(path)
            ? await AwaitAnswer(profileReference.Child(path).GetCachedValueAsync()) : profile.Child(path);
        if (currentNode.Exists)
            return currentNode;
        var oldPath = ProfilePaths.KeyToRtdbPath(key, PathEncodingScheme.v1);
        if (profile.Child(oldPath) is not { Exists: true } oldNode)
            return null;
        try
        {
            await profileReference.Child(path).SetValueAsync(oldNode.Value);
            SerializeCanonical(oldPath, null);
        }
        catch (Exception error)
        {
            Log.Warning($"[track] Failed to migrate property {oldPath} -> {path}: {error.Message}");
        }

        return oldNode;
    }

    private Task<DataSnapshot> AwaitProfile() => AwaitAnswer(_profileData);

    /// <summary>Awaits an answer of the cloud. Any failure becomes a <see
    /// cref="PersistenceUnavailableException"/>.</summary>
    private static async Task<T> AwaitAnswer<T>(Task<T> answer)
    {
        try
        {
            return await answer;
        }
        catch (Exception error)
        {
            throw new PersistenceUnavailableException("The learner's profile can't be read: " + error.Message, error);
        }
    }
}
