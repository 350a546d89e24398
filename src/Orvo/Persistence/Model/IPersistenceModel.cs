namespace Orvo.Persistence;

/// <summary>A store for members of the learner's model, such as this device or the profile in the cloud.</summary>
public interface IPersistenceModel
{
    /// <summary>Stores a value, or deletes it if null.</summary>
    void Serialize(string key, object? value);

    /// <summary>Stores a value that replaces another one. A store can override this to write only the
    /// difference.</summary>
    void SerializeChange(string key, object? before, object? value) => Serialize(key, value);

    /// <summary>Tells the store that it needn't keep the value that was loaded from it. From now on, each change comes
    /// with the previous value.</summary>
    void ReleaseStoredValue(string key) { }

    /// <summary>Loads a value. Rejects with <see cref="PersistentPropertyHasNoValueException"/> if none is stored, and
    /// with <see cref="PersistenceUnavailableException"/> if the store can't be read.</summary>
    Promise<object?> Deserialize(string key, Type fieldType);

    /// <summary>Whether the member belongs in this store. The first store that accepts it is used.</summary>
    bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType);
}

/// <summary>Thrown if nothing is stored under a key.</summary>
public sealed class PersistentPropertyHasNoValueException : Exception;

/// <summary>Thrown if the store can't be read at all. The caller mustn't continue with defaults, which would overwrite
/// the stored values.</summary>
public sealed class PersistenceUnavailableException(
    string message, Exception? cause = null) : Exception(message, cause);
