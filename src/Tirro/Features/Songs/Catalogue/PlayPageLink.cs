using Orvo.Remoting.Storage;

namespace Tirro.Browser;

/// <summary>What the scene gives a page of songs.</summary>
public sealed record BrowserWithSongsSceneData(AssetProviderObject Assets);

public abstract class PlayPageLink : ReactiveLink<PlayPageViewModel, BrowserWithSongsSceneData>;
