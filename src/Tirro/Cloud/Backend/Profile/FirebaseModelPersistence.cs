using Backend;
using Orvo.Core.Extensions.Promise;
using Orvo.Persistence;

namespace Ostra.Cloud.Firebase;

/// <summary>Keeps members of the model in the learner's profile. The profile is read once, as a whole.</summary>
public sealed class FirebaseModelPersistence(DatabaseReference profileReference, bool isProfile = true)
    : PersistenceModelBase
{
    private readonly Task<DataSnapshot> _profileData = profileReference.GetKnownValueAsync();

    /// <summary>What was written since the profile was read, by its path.</summary>
    private readonly Dictionary<string, object?> _written = [];

    public override PersistencePolicy Policy => isProfile ? PersistencePolicy.UserProfile : PersistencePolicy.Cloud;

    /// <summary>Without a network the profile is read as this device has known it last. True once the cloud is there
    /// and knows something else.</summary>
    public async Task<bool> IsOutdatedAsync() => !(await Profile()).IsFresh && await profileReference.RefreshAsync();

    public override bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType) => policy == Policy;

    /// <summary>The write goes on by itself.</summary>
    public override void Serialize(string key, object? value)
    {
        var path = ProfilePaths.KeyToRtdbPath(key);
        WarnOfClash(path);
        SerializeCanonical(path, CanonicalValue.Canonicalize(value));
    }

    public override Promise<object?> Deserialize(string key, Type fieldType) =>
        DeserializeCanonical(key).PromiseOnMainThread().Then(value => CanonicalValue.FromCanonical(value, fieldType));

    /// <summary>Keys with slashes lie within one another, so an entry "a/b" takes the place of an entry "a".</summary>
    private void WarnOfClash(string path)
    {
        if (!_profileData.IsCompletedSuccessfully)
            return;
        for (var end = path.LastIndexOf('/'); end > 0; end = path.LastIndexOf('/', end - 1))
            if (_profileData.Result.Child(path[..end]) is { Exists: true, HasChildren: false })
                Log.Warning($"[Profile] \"{path}\" takes the place of \"{path[..end]}\".");
    }

    private void SerializeCanonical(string path, object? value)
    {
        if (!_written.TryGetValue(path, out var known) && _profileData.IsCompletedSuccessfully)
            known = _profileData.Result.Child(path).Value;
        _written[path] = value;
        Stage.Of<ProfileWrites>().Write(profileReference.Child(path), known, value);
    }

    private async Task<object?> DeserializeCanonical(string key)
    {
        var profile = await Profile();
        var path = ProfilePaths.KeyToRtdbPath(key);
        if (profile.Child(path).Value is { } value)
            return value;
        var formerPath = ProfilePaths.KeyToRtdbPath(key, PathEncodingScheme.v1);
        if (profile.Child(formerPath).Value is not { } former)
            return null;
        try
        {
            await profileReference.Child(path).SetValueAsync(former);
            SerializeCanonical(formerPath, null);
        }
        catch (Exception error)
        {
            Log.Warning($"[track] Failed to migrate property {formerPath} -> {path}: {error.Message}");
        }

        return former;
    }

    private async Task<DataSnapshot> Profile()
    {
        try
        {
            return await _profileData;
        }
        catch (Exception error)
        {
            throw new PersistenceUnavailableException("The learner's profile can't be read: " + error.Message, error);
        }
    }
}
