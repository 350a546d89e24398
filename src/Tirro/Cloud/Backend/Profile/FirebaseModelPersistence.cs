using Backend;
using Orvo.Core.Extensions.Promise;
using Orvo.Persistence;

namespace Ostra.Cloud.Firebase;

/// <summary>Stores members of the model in the learner's profile. The profile is read once, as a whole.</summary>
/// <param name="years">Collections that are read separately.</param>
public sealed class FirebaseModelPersistence(
    DatabaseReference profileReference, bool isProfile = true, IReadOnlyList<YearsCollection>? years = null)
    : PersistenceModelBase, IPersistenceModel
{
    /// <summary>The profile, without the collections that are read separately or that the model holds
    /// already.</summary>
    private Task<DataSnapshot> _profileData =
        profileReference.GetKnownValueAsync(years?.Select(static collection => collection.Path).ToList());

    /// <summary>The values written since the profile was read, by path.</summary>
    private readonly Dictionary<string, object?> _lastWritten = [];

    /// <summary>The paths of collections that are stored by entry.</summary>
    private readonly HashSet<string> _collections = [];

    public override PersistencePolicy Policy => isProfile ? PersistencePolicy.UserProfile : PersistencePolicy.Cloud;

    /// <summary>Whether the profile was read without a network, and the cloud turns out to hold another one. Completes
    /// once the cloud has answered.</summary>
    public async Task<bool> IsOutdatedAsync() => !(await Profile()).IsFresh && await profileReference.RefreshAsync();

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
        if (!_collections.Contains(path))
        {
            Serialize(key, value);
        }
        else if (CollectionChanges.Between(before, value) is { } changes)
        {
            foreach (var (name, known, content) in changes)
            {
                Stage.GetState<ProfileWrites>().Write(
                    profileReference.Child($"{path}/{name}"), known, content, isEntry: true);
            }
        }
        else
        {
            Stage.GetState<ProfileWrites>().Write(
                profileReference.Child(path), CanonicalValue.Canonicalize(before), CanonicalValue.Canonicalize(value));
        }

        if (CollectionChanges.IsCollection(value) && _collections.Add(path))
            _lastWritten.Remove(path);
    }

    public override Promise<object?> Deserialize(string key, Type fieldType) =>
        Read(key, fieldType).PromiseOnMainThread();

    /// <summary>Frees the stored form of a collection, which would otherwise take memory twice.</summary>
    public void Release(string key)
    {
        var path = ProfilePaths.KeyToRtdbPath(key);
        if (_collections.Contains(path))
            _profileData = Task.FromResult(_profileData.Result.Without(path));
    }

    /// <summary>Logs a warning if an entry "a/b" replaces an entry "a", for keys with slashes are stored as nested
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
        if (!_lastWritten.TryGetValue(path, out var known) && _profileData.IsCompletedSuccessfully)
            known = _profileData.Result.Child(path).Value;
        _lastWritten[path] = value;
        Stage.GetState<ProfileWrites>().Write(profileReference.Child(path), known, value);
    }

    /// <summary>Reads and converts a value, on other threads where it is large.</summary>
    private async Task<object?> Read(string key, Type type)
    {
        if (years?.FirstOrDefault(collection => collection.Key == key) is { } apart
            && await ReadYears(apart, type) is { } collection)
        {
            _collections.Add(apart.Path);
            return collection;
        }

        if (await Find(key) is not { } node)
            return null;
        var (value, isStoredByEntries) = await Task.Run(() =>
        {
            var stored = node.SharedValue;
            var read = CanonicalValue.FromCanonical(stored, type);
            return (read, CollectionChanges.IsStoredByEntries(stored, read));
        });
        if (isStoredByEntries)
            _collections.Add(ProfilePaths.KeyToRtdbPath(key));
        return value;
    }

    /// <summary>Reads a collection that is stored separately. Null if it isn't, or is stored in an older
    /// form.</summary>
    private async Task<object?> ReadYears(YearsCollection collection, Type type)
    {
        var profile = await Profile();
        var isApart = profile.LeftOut.Contains(collection.Path);
        var node = profileReference.Child(collection.Path);
        if (collection.NewReader is { } newReader)
        {
            return isApart ? await ReadWithTimeout(node.ReadKnownAsync(newReader))
                : await Task.Run(() => profile.Child(collection.Path).ReadBy(newReader()));
        }

        if (!isApart || profile.Child(ProfilePaths.KeyToRtdbPath(collection.Key, PathEncodingScheme.v1)).Exists)
            return null;
        var later = (IAppendableJson)Activator.CreateInstance(type)!;
        later.SetLazySource(() =>
        {
            try
            {
                var stored = Task.Run(() => node.GetKnownValueAsync([])).GetAwaiter().GetResult();
                return CanonicalValue.FromCanonical(stored.SharedValue, typeof(JsonNode)) as JsonNode
                    ?? JsonNode.Object();
            }
            catch (Exception error)
            {
                // It stays as it is, for only what is new is written.
                Log.Error($"[Profile] {collection.Key} can't be read: {error.Message}");
                return null;
            }
        });
        return later;
    }

    private async Task<DataSnapshot?> Find(string key)
    {
        var profile = await Profile();
        var path = ProfilePaths.KeyToRtdbPath(key);
        var present = profile.LeftOut.Contains(path)
            ? await ReadWithTimeout(profileReference.Child(path).GetKnownValueAsync()) : profile.Child(path);
        if (present.Exists)
            return present;
        var formerPath = ProfilePaths.KeyToRtdbPath(key, PathEncodingScheme.v1);
        if (profile.Child(formerPath) is not { Exists: true } former)
            return null;
        try
        {
            await profileReference.Child(path).SetValueAsync(former.Value);
            SerializeCanonical(formerPath, null);
        }
        catch (Exception error)
        {
            Log.Warning($"[track] Failed to migrate property {formerPath} -> {path}: {error.Message}");
        }

        return former;
    }

    private Task<DataSnapshot> Profile() => ReadWithTimeout(_profileData);

    private static async Task<T> ReadWithTimeout<T>(Task<T> answer)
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
