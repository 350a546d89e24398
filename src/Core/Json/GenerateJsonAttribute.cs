namespace Orvo.Core;

/// <summary>Marks a positional record for which a constructor from a <see cref="JsonNode"/> and a <c>ToJson()</c> are
/// generated. A member may be a text, a boolean, a number, a <see cref="JsonNode"/>, another such record, or an
/// <see cref="IReadOnlyList{T}"/> of these. In JSON its name is written in snake case: <c>link_text</c> for
/// <c>LinkText</c>. Missing members keep their defaults, and empty ones aren't written.</summary>
/// <param name="types">The values of "type" in the JSON objects that the record reads. The first one is written if
/// the record has none.</param>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class GenerateJsonAttribute(params string[] types) : Attribute
{
    public IReadOnlyList<string> Types => types;
}

/// <summary>Gives a member another name in JSON than its own in snake case.</summary>
[AttributeUsage(AttributeTargets.Parameter | AttributeTargets.Property)]
public sealed class JsonNameAttribute(string name) : Attribute
{
    public string Name => name;
}
