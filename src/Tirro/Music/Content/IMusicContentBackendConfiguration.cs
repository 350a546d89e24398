using Modules.Init;
using Orvo.Remoting.Storage;

namespace Modules.Content.Music;

/// <summary>The sources and paths of the JSON files about songs: the catalog, its additions, and one for each
/// song.</summary>
public interface IMusicContentBackendConfiguration : IModuleConfiguration
{
    /// <summary>The source of the files of single songs.</summary>
    IAssetProvider SongsGeneratedAssets { get; }

    /// <summary>The source of the catalog.</summary>
    IAssetProvider CatalogAssets { get; }

    /// <summary>The source of the catalog's additions, or null if it is that of the catalog.</summary>
    IAssetProvider? CatalogOverlayAssets { get; }

    string SongCatalogPath { get; }

    string CatalogOverlayPath { get; }

    /// <summary>The folder of the files with the authors and rights of songs.</summary>
    string PublishInfoPath { get; }

    string BlacklistPath { get; }

    string GenreGroupsPath { get; }
}
