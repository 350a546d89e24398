namespace Orvo.Persistence;

/// <summary>A place where members of the model are kept.</summary>
public interface IPersistenceModel
{
    /// <summary>None means that the value is gone.</summary>
    void Serialize(string key, object? value);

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
