/*
 * Links property objects to slash-separated paths and carries values both ways between them and
 * the storage. AddPropertyMapping has to come first, because the other operations look up what it
 * has recorded. Outgoing changes find the path by property and go to StorageService, which must be
 * set by then. Incoming changes find the property by user and path and are assigned to it.
 */
namespace Orvo.Core.User;

/// <summary>Connects the properties of profiles to their paths in the storage.</summary>
public sealed class UserProfileDelegate(string sharedStoragePath, string appStoragePath)
    : BasicObject, IUserProfilePropertyDelegate, IUserProfileStorageDelegate
{
    private readonly Dictionary<IAssignable, string> _propertyToPath = [];
    /// <summary>
    /// Nested by user, so that the same path can lead to a different property in each profile.
    /// </summary>
    private readonly Dictionary<IUserProfile, Dictionary<string, IAssignable>> _userToPathToProperty = [];
    /// <summary>
    /// Shared by all users, so the last mapping of a path decides its default.
    /// RemovePropertyMapping leaves the entry, and FillMissingValues goes on returning that path.
    /// </summary>
    private readonly Dictionary<string, object?> _pathToDefault = [];

    public IUserProfileStorageService? StorageService { get; set; }

    public string SharedStoragePath => sharedStoragePath;

    public string AppStoragePath => appStoragePath;

    private IUserProfileStorageService Storage =>
        StorageService ?? throw new InvalidOperationException("The profile has no storage.");

    public void AddPropertyMapping(IUserProfile user, string path, IAssignable property, object? defaultValue)
    {
        _propertyToPath[property] = path;
        if (!_userToPathToProperty.TryGetValue(user, out var paths))
            _userToPathToProperty[user] = paths = [];
        paths[path] = property;
        _pathToDefault[path] = defaultValue;
    }

    public void RemovePropertyMapping(IUserProfile user, IAssignable property)
    {
        if (!_propertyToPath.Remove(property, out var path) || !_userToPathToProperty.TryGetValue(user, out var paths))
            return;
        paths.Remove(path);
        // Drops the user with their last path, so that this dictionary doesn't keep a profile
        // without properties alive.
        if (paths.Count == 0)
            _userToPathToProperty.Remove(user);
    }

    public void SetUserProperty(IAssignable property, object? value) =>
        Storage.UpdateUserProfile(PathOf(property, nameof(SetUserProperty)), value);

    public void AddUserProperty(IAssignable property, object? value) =>
        Storage.IncrementUserProfile(PathOf(property, nameof(AddUserProperty)), value);

    // The paths are the same for all users.
    public IReadOnlySet<string> ObservedProperties(IUserProfile user) => _propertyToPath.Values.ToHashSet();

    /// <summary>
    /// The result has just the paths that were mapped, and other stored data is left out. A stored
    /// null counts as missing. With a default of 0 for "app/coins", the nested data app, coins, 7
    /// gives 7 and false, while empty data gives 0 and true.
    /// </summary>
    public bool FillMissingValues(
        IReadOnlyDictionary<string, object?> oldDatabaseValues, out Dictionary<string, object?> parsedValues)
    {
        parsedValues = [];
        var isAnyMissing = false;
        foreach (var (path, defaultValue) in _pathToDefault)
        {
            var stored = DeepAccess(oldDatabaseValues, path);
            parsedValues[path] = stored ?? defaultValue;
            isAnyMissing |= stored is null;
        }

        return isAnyMissing;
    }

    public void OnUserPropertyStorageChanged(IUserProfile user, string path, object? value)
    {
        // A path without a value leaves the property as it is, and needs no mapping.
        if (value is null)
            return;
        var property = _userToPathToProperty.GetValueOrDefault(user)?.GetValueOrDefault(path);
        Contract.Precondition(
            property is not null,
            "UserProfileDelegate.SetProfileProperty(): no property mapping defined for db path " + path);
        // Assign doesn't send the value to the storage again, as UserProperty.Set would. Only if a
        // validator rejects it does the property write its current value back.
        property.Assign(value);
    }

    /// <summary>Returns the value at a path. If there is a plain value on the way, returns that.</summary>
    private static object? DeepAccess(object? data, string path)
    {
        // Goes one level down for each segment. A missing segment gives null, which is no map, so
        // the next round stops and null is returned. For "a/b/c", a 5 stored at "a/b" ends the
        // walk there and is returned.
        foreach (var segment in path.Split('/'))
        {
            if (data is not IReadOnlyDictionary<string, object?> map)
                break;
            data = map.GetValueOrDefault(segment);
        }

        return data;
    }

    /// <summary>
    /// The property must have a mapping that hasn't been removed. The operation's name only serves
    /// the error message.
    /// </summary>
    private string PathOf(IAssignable property, string operation)
    {
        var path = _propertyToPath.GetValueOrDefault(property);
        Contract.Precondition(
            path is not null, $"UserProfileDelegate.{operation}: no key found for property {property}");
        return path;
    }
}
