using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Browser;

/// <summary>What the scene gives a page of songs.</summary>
public sealed record BrowserWithSongsSceneData(IAssetProvider Assets)
{
    /// <summary>A card asks something of its page: by the id of its item, and in the way of that kind of
    /// cards.</summary>
    public SceneEvent<string, object> OnTriggerAction { get; } = new();
}

/// <summary>The learner's songs, and a document that tells of them.</summary>
public sealed record BrowserWithSongsViewModel(MySongData Songs, JsonNode? Content, string? Url) : IContentData
{
    public IContentData WithUrl(string? url) => this with { Url = url };

    public IContentData WithContent(JsonNode? content) => this with { Content = content };
}

public abstract class BrowserWithSongsLink : ReactiveLink<BrowserWithSongsViewModel, BrowserWithSongsSceneData>;
