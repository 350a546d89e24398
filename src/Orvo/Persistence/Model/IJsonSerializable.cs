namespace Orvo.Persistence;

/// <summary>A value that chooses its own JSON form. It can be made without arguments.</summary>
public interface IJsonSerializable
{
    JsonNode Json { get; set; }
}
