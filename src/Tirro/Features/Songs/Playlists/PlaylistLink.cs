namespace Tirro.Browser;

/// <summary>The events of a playlist's page.</summary>
public sealed record PlaylistEvents
{
    public SceneEvent OnPlayAll { get; } = new();

    public SceneEvent OnShare { get; } = new();

    public SceneEvent OnEdit { get; } = new();

    public SceneEvent OnBack { get; } = new();

    /// <summary>Raised when a card requests an action of the page, with the id of the card's item and the action, such
    /// as a <see cref="SongCardActions"/>.</summary>
    public SceneEvent<string, object> OnTriggerAction { get; } = new();
}

/// <summary>Joins the two parts of a playlist's page: its view finds the songs, and its content shows them.</summary>
public abstract class PlaylistLink : ReactiveLink<BrowserWithSongsViewModel, PlaylistEvents>;

/// <summary>Joins the two parts of the page that lists all playlists.</summary>
public abstract class PlaylistBrowserLink : ReactiveLink<BrowserWithSongsViewModel, BrowserWithSongsSceneData>;
