using Modules.Init;
using Orvo.Remoting.Storage;

namespace Modules.Content.Music;

/// <summary>The sources and paths of the JSON files about songs: the catalogue, its additions, and one for each
/// song.</summary>
public interface IMusicContentBackendConfiguration : IModuleConfiguration
{
    /// <summary>The source of the files of single songs.</summary>
    IAssetProvider SongsGeneratedAssets { get; }

    /// <summary>The source of the catalogue.</summary>
    IAssetProvider CatalogAssets { get; }

    /// <summary>The source of the catalogue's additions, or null if it is that of the catalogue.</summary>
    IAssetProvider? CatalogOverlayAssets { get; }

    string SongCatalogPath { get; }

    string CatalogOverlayPath { get; }

    /// <summary>The folder of the files with the authors and rights of songs.</summary>
    string PublishInfoPath { get; }

    string BlacklistPath { get; }

    string GenreGroupsPath { get; }
}
