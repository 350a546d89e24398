namespace Orvo.Persistence;

/// <summary>A value that chooses its own JSON form. It can be made without arguments.</summary>
public interface IJsonSerializable
{
    JsonNode Json { get; set; }
}

/// <summary>An entry with its path in the whole, and what it was before; none if it is new.</summary>
public readonly record struct AppendedEntry(string Path, JsonNode? Before, JsonNode Content);

/// <summary>One that grows over the years: a store writes only what was added.</summary>
public interface IAppendableJson : IJsonSerializable
{
    /// <summary>The last one may go on for a while. None where more has changed than that.</summary>
    IEnumerable<AppendedEntry>? AddedSince(IAppendableJson older);

    /// <summary>What is stored is read when somebody asks for it, on their thread.</summary>
    /// <param name="read">Gives none where it can't be read now.</param>
    void SetLazySource(Func<JsonNode?> read);
}
