namespace Orvo.Core.Persistence;

/// <summary>A stored value that is read and written like a variable.</summary>
public interface IPersistentValue<T>
{
    string Key { get; }

    T Value { get; set; }

    bool Exists { get; }
}

/// <summary>A stored value that also calls its handlers when it changes.</summary>
public interface IObservablePersistentValue<T> : IPersistentValue<T>, IObservable<T>
{
    new T Value { get; set; }
}

/// <summary>Creates values that are stored in the signed-in learner's profile. The key is the path within the profile,
/// such as "usage/session_count".</summary>
public interface IUserProfilePersistentValueFactory
{
    Task<IObservablePersistentValue<T>> CreateForKey<T>(string profileKey, T defaultValue);

    Task<IObservablePersistentValue<T>> CreateForKey<T>(string profileKey);
}
