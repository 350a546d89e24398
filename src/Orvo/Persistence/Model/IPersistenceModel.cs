namespace Orvo.Persistence;

/// <summary>A place where members of the model are kept.</summary>
public interface IPersistenceModel
{
    /// <summary>None means that the value is gone.</summary>
    void Serialize(string key, object? value);

    /// <summary>The same for a value that takes the place of another one: a store may write only what
    /// differs.</summary>
    void SerializeChange(string key, object? before, object? value) => Serialize(key, value);

    /// <summary>The model has this value now, and tells with each change what it was before.</summary>
    void Release(string key) { }

    /// <summary>Rejects with <see cref="PersistentPropertyHasNoValueException"/> where nothing is stored, and with
    /// <see cref="PersistenceUnavailableException"/> where it can't be known whether something is.</summary>
    Promise<object?> Deserialize(string key, Type fieldType);

    bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType);
}

public sealed class PersistentPropertyHasNoValueException : Exception;

/// <summary>The store as a whole can't be read. Whoever loads must not go on with defaults, or they would be written
/// over it.</summary>
public sealed class PersistenceUnavailableException(
    string message, Exception? cause = null) : Exception(message, cause);
