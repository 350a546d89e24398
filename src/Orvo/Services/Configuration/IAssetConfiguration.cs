using Orvo.Remoting.Storage;

namespace Modules.Init;

/// <summary>The sources of pictures, pages and templates.</summary>
public interface IAssetConfiguration
{
    AssetProviderObject ImageAssets { get; }

    AssetProviderObject ContentAssets { get; }

    AssetProviderObject TemplatesAssets { get; }
}
