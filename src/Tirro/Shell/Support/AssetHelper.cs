using Orvo.Remoting.Storage;

namespace Tirro.Shell;

/// <summary>Gives access to assets where no provider can be passed.</summary>
public sealed class AssetHelper : Behaviour
{
    /// <summary>The second provider follows the remote configuration.</summary>
    public required (IAssetProvider Assets, IAssetProvider RemoteConfigAssets) Providers { get; init; }

    public static IAssetProvider? Assets => Stage.GetState<Published>().Helper?.Providers.Assets;

    public static IAssetProvider? RemoteConfigAssets =>
        Stage.GetState<Published>().Helper?.Providers.RemoteConfigAssets;

    protected override void WakeStep() => Stage.GetState<Published>().Helper = this;

    private sealed class Published
    {
        public AssetHelper? Helper { get; set; }
    }
}
