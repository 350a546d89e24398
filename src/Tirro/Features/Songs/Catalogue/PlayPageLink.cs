namespace Tirro.Songs;

/// <summary>Provides the base classes for the two parts of the songs page: the view, which keeps the search, and the
/// content, which shows what was found.</summary>
public abstract class PlayPageLink : ReactiveLink<PlayPageViewModel, BrowserWithSongsSceneData>;
