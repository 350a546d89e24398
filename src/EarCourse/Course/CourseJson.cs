/*
 * Turns members of JSON nodes into arrays, texts, enum values and sound layers for the course's
 * challenges and explainers. Lists of texts and layers are read through ReadItems, so a member
 * that exists but isn't an array ends in a FormatException. ReadLayers and WriteLayers are
 * counterparts and have to use the same member names.
 */
namespace Tirro.EarTraining;

/// <summary>Reads and writes the lists, names and sound layers of the course document.</summary>
internal static class CourseJson
{
    /// <summary>Returns the items, or none if the member is missing.</summary>
    public static IEnumerable<JsonNode> ReadItems(this JsonNode json, string member) =>
        json[member] is { Exists: true, Kind: not JsonKind.Array } invalid
            ? throw new FormatException($"\"{member}\" is {invalid.Kind}, not a list.") : json[member].Items;

    public static string[] ReadTexts(this JsonNode json, string member) =>
        [.. json.ReadItems(member).Select(static item => item.AsText)];

    /// <summary>
    /// A missing member and an explicit null both give null, so ReadLayers can reject both with a
    /// single check.
    /// </summary>
    public static string? ReadText(this JsonNode json, string member) =>
        json[member] is { Exists: true, IsNull: false } text ? text.AsText : null;

    /// <summary>
    /// The check against the declared names is case-sensitive and also rejects numeric text such as
    /// "1", which Enum.Parse alone would accept.
    /// </summary>
    public static E ReadEnum<E>(this JsonNode json, string member) where E : struct, Enum =>
        Enum.GetNames<E>().Contains(json[member].AsText)
            ? Enum.Parse<E>(json[member].AsText)
            : throw new FormatException($"\"{json[member].AsText}\" is no {typeof(E).Name}.");

    /// <summary>
    /// Samplers are looked up by name during the read, so they have to be registered beforehand.
    /// </summary>
    public static SamplerSequence[] ReadLayers(this JsonNode json, string member) =>
        [.. json.ReadItems(member).Select(static layer => new SamplerSequence(
            SliceSampler.Get(layer.ReadText("Sampler") ?? throw new FormatException("A layer names no sampler.")),
            layer.ReadTexts("Sequence")))];

    public static JsonNode WriteLayers(IEnumerable<SamplerSequence> layers) => layers.Select(static layer =>
        JsonNode.Object(("Sampler", layer.Sampler?.Name), ("Sequence", layer.Sequence.ToJsonArray()))).ToJsonArray();
}
