/*
 * Creates one asset provider when the feature's services are registered, and hands it to the
 * plugin for both the songs and the catalog.
 */
using Modules.Init;
using Tirro.Shell;

namespace Ostra.Cloud.MusicContent.Configuration;

/// <summary>Registers the song catalog with its search and player.</summary>
internal static class MusicFeature
{
    /// <summary>
    /// 20 × 1,048,576 = 20,971,520 bytes.
    /// </summary>
    private const long MaxCacheBytes = 20 << 20;

    public static Feature Entry { get; } = new()
    {
        RegisterServices = static () =>
        {
            var songs = AssetProviderFactory.Create("songs", MaxCacheBytes);
            new MusicContentPlugin { SongsGeneratedAssets = songs, CatalogAssets = songs }.Initialize();
        },
    };
}
