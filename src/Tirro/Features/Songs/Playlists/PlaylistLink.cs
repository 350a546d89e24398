namespace Tirro.Browser;

/// <summary>What the learner asks of the page of a playlist.</summary>
public sealed record PlaylistEvents
{
    public SceneEvent OnPlayAll { get; } = new();

    public SceneEvent OnShare { get; } = new();

    public SceneEvent OnEdit { get; } = new();

    public SceneEvent OnBack { get; } = new();

    /// <summary>By the id of a card's item, and in the way of that kind of cards.</summary>
    public SceneEvent<string, object> OnTriggerAction { get; } = new();
}

public abstract class PlaylistLink : ReactiveLink<BrowserWithSongsViewModel, PlaylistEvents>;

public abstract class PlaylistBrowserLink : ReactiveLink<BrowserWithSongsViewModel, BrowserWithSongsSceneData>;
