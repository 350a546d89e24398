using Orvo.Remoting.Storage;

namespace Modules.Init;

/// <summary>Where pictures, pages and templates come from.</summary>
public interface IAssetConfiguration
{
    AssetProviderObject ImageAssets { get; }

    AssetProviderObject ContentAssets { get; }

    AssetProviderObject TemplatesAssets { get; }
}
