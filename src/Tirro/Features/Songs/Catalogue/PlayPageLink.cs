namespace Tirro.Browser;

/// <summary>Joins the two parts of the songs page: its view keeps the search, and its content shows what was
/// found.</summary>
public abstract class PlayPageLink : ReactiveLink<PlayPageViewModel, BrowserWithSongsSceneData>;
