using Orvo.Remoting.Storage;

namespace Modules.Init;

/// <summary>Names the sources of pictures, pages and templates.</summary>
public interface IAssetConfiguration
{
    AssetProviderObject ImageAssets { get; }

    AssetProviderObject ContentAssets { get; }

    AssetProviderObject TemplatesAssets { get; }
}
