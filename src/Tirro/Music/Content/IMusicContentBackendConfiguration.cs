using Modules.Init;
using Orvo.Remoting.Storage;

namespace Modules.Content.Music;

/// <summary>The sources and paths of the JSON files about songs: the catalogue, its additions, and one for each
/// song.</summary>
public interface IMusicContentBackendConfiguration : IModuleConfiguration
{
    IAssetProvider SongsGeneratedAssets { get; }

    IAssetProvider CatalogAssets { get; }

    IAssetProvider? CatalogOverlayAssets { get; }

    string SongCatalogPath { get; }

    string CatalogOverlayPath { get; }

    string PublishInfoPath { get; }

    string BlacklistPath { get; }

    string GenreGroupsPath { get; }
}
