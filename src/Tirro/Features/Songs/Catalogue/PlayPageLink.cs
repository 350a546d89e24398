namespace Tirro.Browser;

public abstract class PlayPageLink : ReactiveLink<PlayPageViewModel, BrowserWithSongsSceneData>;
