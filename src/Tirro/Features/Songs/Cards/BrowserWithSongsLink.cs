using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>The assets and events of a page with songs.</summary>
public sealed record BrowserWithSongsSceneData(IAssetProvider Assets)
{
    /// <summary>Raised when a card requests an action of the page, with the id of the card's item and the action, such
    /// as a <see cref="SongCardActions"/>.</summary>
    public SceneEvent<string, object> OnTriggerAction { get; } = new();
}

/// <summary>The learner's songs, and the cards that show them, described in JSON.</summary>
public sealed record BrowserWithSongsViewModel(MySongData Songs, JsonNode? Content, string? Url) : IContentData
{
    public IContentData WithUrl(string? url) => this with { Url = url };

    public IContentData WithContent(JsonNode? content) => this with { Content = content };
}

/// <summary>Provides the base classes for the two parts of a page with songs: the view, which finds the songs, and the
/// content, which shows them as cards.</summary>
public abstract class BrowserWithSongsLink : ReactiveLink<BrowserWithSongsViewModel, BrowserWithSongsSceneData>;
