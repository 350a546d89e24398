namespace Orvo.Persistence;

/// A place where members of the model are kept.
public interface IPersistenceModel
{
    /// None means that the value is gone.
    void Serialize(string key, object? value);

    /// Rejects with <see cref="PersistentPropertyHasNoValueException"/> where nothing is stored, and with
    /// <see cref="PersistenceUnavailableException"/> where it can't be known whether something is.
    Promise<object?> Deserialize(string key, Type fieldType);

    bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType);
}

public sealed class PersistentPropertyHasNoValueException : Exception;

/// The store as a whole can't be read. Whoever loads must not go on with defaults, or they would be written over it.
public sealed class PersistenceUnavailableException(
    string message, Exception? cause = null) : Exception(message, cause);
