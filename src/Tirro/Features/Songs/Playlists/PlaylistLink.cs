namespace Tirro.Songs;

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

/// <summary>Provides the base classes for the two parts of a playlist's page: the view, which finds the songs, and the
/// content, which shows them.</summary>
public abstract class PlaylistLink : ReactiveLink<BrowserWithSongsViewModel, PlaylistEvents>;

/// <summary>Provides the base classes for the view and the content of the page that lists all playlists.</summary>
public abstract class PlaylistBrowserLink : ReactiveLink<BrowserWithSongsViewModel, BrowserWithSongsSceneData>;
