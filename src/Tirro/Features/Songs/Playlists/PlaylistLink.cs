namespace Tirro.Browser;

/// <summary>The events of a playlist's page.</summary>
public sealed record PlaylistEvents
{
    public SceneEvent OnPlayAll { get; } = new();

    public SceneEvent OnShare { get; } = new();

    public SceneEvent OnEdit { get; } = new();

    public SceneEvent OnBack { get; } = new();

    /// <summary>Raised when a card wants something, with the id of its item and an action that depends on the kind of
    /// card.</summary>
    public SceneEvent<string, object> OnTriggerAction { get; } = new();
}

public abstract class PlaylistLink : ReactiveLink<BrowserWithSongsViewModel, PlaylistEvents>;

public abstract class PlaylistBrowserLink : ReactiveLink<BrowserWithSongsViewModel, BrowserWithSongsSceneData>;
