namespace Modules.Content.Music;

/// <summary>The bars of a song: their times in the recording, and their chords and lyrics.</summary>
public sealed class SongStructure(
    float[] clock, SongStructure.Bar[] structure, int countInBarIndex, int songStartBarIndex)
{
    public enum ElementType
    {
        Chord,
        Lyric,
        TimeSignature,
    }

    /// <summary>The start of each bar in seconds, and the end of the last one.</summary>
    public float[] Clock { get; } = clock;

    public Bar[] Structure { get; } = structure;

    /// <summary>The index of the count-in bar.</summary>
    public int CountInBarIndex { get; } = countInBarIndex;

    public int SongStartBarIndex { get; } = songStartBarIndex;

    /// <exception cref="FormatException">The text isn't JSON, or a bar or an event isn't an object.</exception>
    public static SongStructure Parse(string json)
    {
        var document = JsonNode.Parse(json);
        List<Bar> bars = [];
        var countIn = 0;
        foreach (var bar in document["bars"].Items)
        {
            List<StructureElement> elements = [];
            foreach (var e in RequireObject(bar)["events"].Items)
            {
                if (RequireObject(e)["type"].AsText == "countIn")
                    countIn = bars.Count;
                else if (ParseElement(e) is { } element)
                    elements.Add(element);
            }

            bars.Add(new([.. elements]));
        }

        return new([.. document["clock"].Items.Select(static time => time.AsFloat)], [.. bars], countIn, countIn + 1);
    }

    private static StructureElement? ParseElement(JsonNode e) => e["type"].AsText switch
    {
        "chord" => new() { Type = ElementType.Chord, Start = e["position"].AsFloat, Content = e["name"].AsText },
        "lyric" => new()
        {
            Type = ElementType.Lyric, Start = e["start"].AsFloat, Duration = e["duration"].AsFloat,
            Id = e["wordId"].AsInt,
            Content = e["text"].AsText,
        },
        "meta" when e["content"]["type"].AsText == "timeSignature" =>
            new() { Type = ElementType.TimeSignature, Content = e["content"]["meter"].AsText },
        _ => null,
    };

    private static JsonNode RequireObject(JsonNode node) =>
        node.Kind == JsonKind.Object
            ? node : throw new FormatException("A bar or an event of the song isn't a JSON object.");

    public sealed record Bar(StructureElement[] Elements);

    /// <summary>A chord, a lyric or a time signature in a bar. Positions and lengths are fractions of the
    /// bar.</summary>
    public sealed class StructureElement
    {
        public ElementType Type { get; set; }

        /// <summary>The id, which the syllables of a word share.</summary>
        public int Id { get; set; }

        public float Start { get; set; }

        public float Duration { get; set; }

        /// <summary>The name of the chord, the lyrics, or the time signature.</summary>
        public string? Content { get; set; }
    }
}
