using Orvo.Remoting.Storage;

namespace Tirro.Shell;

/// <summary>The application's pictures and pages, for parts that nobody can hand them to.</summary>
public sealed class AssetHelper : Behaviour
{
    /// <summary>What is published. The second provider follows the remote configuration.</summary>
    public required (IAssetProvider Assets, IAssetProvider RemoteConfigAssets) Providers { get; init; }

    public static IAssetProvider? Assets => Stage.GetState<Published>().Helper?.Providers.Assets;

    public static IAssetProvider? RemoteConfigAssets => Stage.GetState<Published>().Helper?.Providers.RemoteConfigAssets;

    protected override void WakeStep() => Stage.GetState<Published>().Helper = this;

    private sealed class Published
    {
        public AssetHelper? Helper { get; set; }
    }
}
