namespace Tirro.EarTraining;

internal enum EarTrainingExplainerElementType
{
    Text,
    Header,
    Image,
    MusicTrackPlayer,
    ChordBubble,
    HorizontalList,

    /// <summary>Empty space that takes the height that is left.</summary>
    FlexVSpace,
}

/// <summary>A page that explains a topic before its questions.</summary>
internal sealed record EarTrainingExplainer(IReadOnlyList<EarTrainingExplainerElement> Elements)
{
    public static EarTrainingExplainer FromJson(JsonNode json) =>
        new([.. json.Items.Select(EarTrainingExplainerElement.FromJson)]);

    public JsonNode ToJson() => Elements.Select(static element => element.ToJson()).ToJsonArray();
}

/// <summary>An element of an <see cref="EarTrainingExplainer"/>, such as a text or an image. Its type decides which of
/// its values are used; only lists have children.</summary>
internal sealed record EarTrainingExplainerElement(
    EarTrainingExplainerElementType Type, string? Text = "", string? ImageUrl = "",
    IReadOnlyList<SamplerSequence>? MusicTrack = null, IReadOnlyList<EarTrainingExplainerElement>? Children = null)
{
    public static EarTrainingExplainerElement FromJson(JsonNode json) => new(
        json.ReadEnum<EarTrainingExplainerElementType>("Type"), json.ReadText("Text"), json.ReadText("ImageUrl"),
        json["MusicTrack"].Kind == JsonKind.Array ? json.ReadLayers("MusicTrack") : [],
        json["Children"].Exists ? [.. json["Children"].Items.Select(FromJson)] : null);

    public JsonNode ToJson()
    {
        var json = JsonNode.Object(("Type", Type.ToString()), ("Text", Text), ("ImageUrl", ImageUrl));
        if (MusicTrack is not null)
            json["MusicTrack"] = CourseJson.WriteLayers(MusicTrack);
        if (Children is not null)
            json["Children"] = Children.Select(static child => child.ToJson()).ToJsonArray();
        return json;
    }

    public Task<SoundClip?> GenerateMusicTrackAudioClip() => AsyncAudioProcessor.Render(MusicTrack ?? []);
}
