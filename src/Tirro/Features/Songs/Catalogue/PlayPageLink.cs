using Orvo.Remoting.Storage;

namespace Tirro.Browser;

/// What the scene gives a page of songs.
public sealed record BrowserWithSongsSceneData(AssetProviderObject Assets);

public abstract class PlayPageLink : ReactiveLink<PlayPageViewModel, BrowserWithSongsSceneData>;
