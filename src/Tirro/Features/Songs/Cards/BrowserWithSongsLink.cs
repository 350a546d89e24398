using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Browser;

/// <summary>The assets and events of a page with songs.</summary>
public sealed record BrowserWithSongsSceneData(IAssetProvider Assets)
{
    /// <summary>Raised when a card wants something of its page, with the id of its item and an action that depends on
    /// the kind of card.</summary>
    public SceneEvent<string, object> OnTriggerAction { get; } = new();
}

/// <summary>The learner's songs, and a document that refers to them.</summary>
public sealed record BrowserWithSongsViewModel(MySongData Songs, JsonNode? Content, string? Url) : IContentData
{
    public IContentData WithUrl(string? url) => this with { Url = url };

    public IContentData WithContent(JsonNode? content) => this with { Content = content };
}

/// <summary>Joins the two parts of such a page: its view finds the songs, and its content shows them as
/// cards.</summary>
public abstract class BrowserWithSongsLink : ReactiveLink<BrowserWithSongsViewModel, BrowserWithSongsSceneData>;
