using Orvo.Remoting.Storage;

namespace Tirro.Shell;

/// <summary>Gives access to assets where no provider can be passed.</summary>
public sealed class AssetHelper : Behaviour
{
    /// <summary>The provider of pictures, and that of pages, whose files the remote configuration can
    /// replace.</summary>
    public required (IAssetProvider Assets, IAssetProvider RemoteConfigAssets) Providers { get; init; }

    public static IAssetProvider? Assets => Stage.GetState<State>().Helper?.Providers.Assets;

    public static IAssetProvider? RemoteConfigAssets =>
        Stage.GetState<State>().Helper?.Providers.RemoteConfigAssets;

    protected override void WakeStep() => Stage.GetState<State>().Helper = this;

    private sealed class State
    {
        public AssetHelper? Helper { get; set; }
    }
}
