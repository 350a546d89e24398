namespace Orvo.Core.User;

/// <summary>Something that accepts values of any type.</summary>
public interface IAssignable
{
    void Assign(object? value);
}

/// <summary>Decides whether a value is allowed.</summary>
public interface IValidator<T>
{
    bool Validate(T value);
}

/// <summary>The profile of a signed-in user.</summary>
public interface IUserProfile
{
    Action<IUserProfile>? OnProfileDataChanged { get; set; }

    IUserIdentity Identity { get; }

    IUserProfilePropertyDelegate? PropertyDelegate { get; set; }
}

/// <summary>Creates the profile when a user signs in.</summary>
public interface IUserProfileFactory
{
    IUserProfilePropertyDelegate PropertyDelegate { get; }

    IUserProfile CreateUserProfile(IUserIdentity identity);
}

/// <summary>Knows the path of each property in a profile.</summary>
public interface IUserProfilePropertyDelegate
{
    IUserProfileStorageService? StorageService { get; set; }

    /// <summary>The path of properties that several apps share.</summary>
    string SharedStoragePath { get; }

    /// <summary>The path of properties that only this app has.</summary>
    string AppStoragePath { get; }

    /// <summary>Connects a property to its path, until it is removed.</summary>
    void AddPropertyMapping(IUserProfile user, string path, IAssignable property, object? defaultValue);

    void RemovePropertyMapping(IUserProfile user, IAssignable property);

    /// <summary>Stores a new value.</summary>
    void SetUserProperty(IAssignable property, object? value);

    /// <summary>Adds to the stored value, which may have changed on another device.</summary>
    void AddUserProperty(IAssignable property, object? value);
}

/// <summary>What the storage needs to know about the profiles.</summary>
public interface IUserProfileStorageDelegate
{
    /// <summary>Returns the paths whose changes the storage has to report.</summary>
    IReadOnlySet<string> ObservedProperties(IUserProfile user);

    /// <summary>Fills <paramref name="parsedValues"/> with all values, with defaults for those that aren't stored.
    /// Returns whether a default was needed.</summary>
    bool FillMissingValues(
        IReadOnlyDictionary<string, object?> oldDatabaseValues, out Dictionary<string, object?> parsedValues);

    void OnUserPropertyStorageChanged(IUserProfile user, string path, object? value);
}

/// <summary>Stores the profile of the current user.</summary>
public interface IUserProfileStorageService
{
    IUserProfile? CurrentUser { get; }

    Promise AttachUserProfile(IUserProfile user);

    Promise UpdateUserProfile(string key, object? value);

    Promise UpdateUserProfile(IReadOnlyDictionary<string, object?> keyValuePairs);

    /// <summary>Adds a number to the stored value, or appends a text.</summary>
    Promise IncrementUserProfile(string key, object? value);

    void DetachUserProfile();
}

/// <summary>A value of the profile that can be observed and validated.</summary>
public interface IUserProperty<T> : IObservable<T>, IAssignable
{
    IUserProfilePropertyDelegate? PropertyDelegate { get; set; }

    T Get();

    void Set(T value);

    void Add(T value);
}
