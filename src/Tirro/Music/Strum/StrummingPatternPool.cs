/*
 * Turns a JSON array of strumming definitions into patterns that are looked up by id. Begin parses
 * everything into a local dictionary, puts it in place and only then resolves BeginPromise, so
 * code that waits for the promise finds the patterns. Until then Ids is empty and no id meets the
 * precondition of StrummingForId.
 */
namespace Orvo.Music.Strum;

/// <summary>The strumming patterns of all songs, by id. <see cref="Begin"/> has to fill it before it is used.</summary>
public sealed class StrummingPatternPool : IStrummingProvider
{
    /// <summary>
    /// Matched exactly, including case: "Down" is unknown and makes Begin throw.
    /// </summary>
    private static readonly Dictionary<string, StrokeType> StrokeWords = new()
    {
        ["down"] = StrokeType.Downstroke,
        ["up"] = StrokeType.Upstroke,
        ["muted"] = StrokeType.Muted,
        ["none"] = StrokeType.None,
        ["invisible"] = StrokeType.Invisible,
    };

    private Dictionary<string, StrummingPattern> _patterns = [];

    public Promise<StrummingPatternPool> BeginPromise { get; } = new();

    public IEnumerable<string> Ids => _patterns.Keys;

    /// <exception cref="FormatException">The text isn't a list of patterns.</exception>
    /// <exception cref="KeyNotFoundException">A stroke is not known, or lacks its dynamics.</exception>
    public Promise<StrummingPatternPool> Begin(string definitions)
    {
        var json = JsonNode.Parse(definitions);
        if (json.Kind != JsonKind.Array)
            throw new FormatException("The strumming definitions aren't a JSON array.");
        Dictionary<string, StrummingPattern> patterns = [];
        foreach (var pattern in json.Items)
        {
            if (!pattern.Has("id"))
                throw new FormatException("A strumming pattern has no id.");
            // The pattern's constructor copies the strokes at once, so ParseStroke throws here and
            // not at a later read. A repeated id replaces the earlier pattern.
            patterns[pattern["id"].AsText] =
                new(pattern["strokes"].Items.Select(ParseStroke), pattern["beats"].AsInt, pattern["name"].AsText);
        }

        // Reached only if every pattern was parsed. After an exception the previous patterns stay.
        _patterns = patterns;
        BeginPromise.Resolve(this);
        return BeginPromise;
    }

    public StrummingPattern StrummingForId(string id)
    {
        Contract.Precondition(_patterns.ContainsKey(id), $"No strumming pattern is called '{id}'.");
        return _patterns[id];
    }

    /// <summary>Always null, since no pattern has a recording.</summary>
    public string? AudioUrlForId(string id) => null;

    private static Stroke ParseStroke(JsonNode stroke)
    {
        if (!StrokeWords.TryGetValue(stroke["type"].AsText, out var type))
            throw LogInvalidStroke("Unknown stroke type: " + stroke["type"].AsText);
        if (!stroke.Has("dynamics"))
            throw LogInvalidStroke("Missing stroke dynamics");
        return new(type, stroke["dynamics"].AsFloat);
    }

    /// <summary>
    /// Returns the exception instead of throwing it, so that the compiler sees the caller's throw
    /// and accepts its type variable as assigned.
    /// </summary>
    private static KeyNotFoundException LogInvalidStroke(string message)
    {
        Log.Error(message);
        return new(message);
    }
}
