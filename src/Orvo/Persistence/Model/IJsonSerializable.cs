namespace Orvo.Persistence;

/// A value that chooses its own JSON form. It can be made without arguments.
public interface IJsonSerializable
{
    JsonNode Json { get; set; }
}
