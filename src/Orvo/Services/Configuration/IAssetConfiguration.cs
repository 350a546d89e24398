using Orvo.Remoting.Storage;

namespace Modules.Init;

/// Where pictures, pages and templates come from.
public interface IAssetConfiguration
{
    AssetProviderObject ImageAssets { get; }

    AssetProviderObject ContentAssets { get; }

    AssetProviderObject TemplatesAssets { get; }
}
