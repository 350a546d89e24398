using Modules.Content.Music;
using Modules.Content.Search;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Music.Strum;
using Orvo.Remoting.Storage;
using static Orvo.Core.Extensions.Promise.Extensions;

namespace Ostra.Cloud.MusicContent.Configuration;

/// <summary>Registers the services for songs: catalog, search index, strumming patterns and player.</summary>
public sealed class MusicContentPlugin : ServicePluginObject, IMusicContentBackendConfiguration
{
    public required IAssetProvider SongsGeneratedAssets { get; init; }

    public required IAssetProvider CatalogAssets { get; init; }

    public IAssetProvider? CatalogOverlayAssets { get; init; }

    public string SongCatalogPath { get; init; } = "catalogue.json";

    public string CatalogOverlayPath { get; init; } = "overlay.json";

    public string PublishInfoPath { get; init; } = "";

    public string BlacklistPath { get; init; } = "blacklist.json";

    public string GenreGroupsPath { get; init; } = "genres.json";

    public override void Initialize()
    {
        ServiceManager.AddRecipe(new Func<IMusicContentBackendConfiguration>(() => this));
        ServiceManager.AddRecipe(CreateProvider);
        ServiceManager.AddRecipe(CreateEngine);
        ServiceManager.AddRecipe(CreateStrummingPatterns);
        ServiceManager.AddRecipe(CreateContentService);
        ServiceManager.AddRecipe(CreateSearchIndex);
    }

    private static async Task<IMusicContentProvider> CreateProvider()
    {
        var config = await ServiceManager.DependOn<IMusicContentBackendConfiguration>(typeof(IMusicContentProvider));
        return await new MusicContentFromAssetProvider(config).Begin();
    }

    private static async Task<IStrummingProvider> CreateStrummingPatterns()
    {
        var content = await ServiceManager.DependOn<IContentConfiguration>(typeof(IStrummingProvider));
        return await new StrummingPatternPool().Begin(content.StrummingDefinitions);
    }

    private static async Task<MusicEngine> CreateEngine()
    {
        var content = await ServiceManager.DependOn<IContentConfiguration>(typeof(MusicEngine));
        return await new MusicEngine().Begin(
            content.AudioPlayerPrefab
            ?? throw new InvalidOperationException("The configuration has no player of songs."));
    }

    private static async Task<IMusicContentService> CreateContentService()
    {
        var strumming = await ServiceManager.DependOn<IStrummingProvider>(typeof(IMusicContentService));
        var provider = await ServiceManager.DependOn<IMusicContentProvider>(typeof(IMusicContentService));
        var hasFailed = false;
        // Repeat it: there may be no network yet, and the published catalog may be corrected meanwhile.
        return await PromiseRetryer(() => LoadCatalog().ProcessTask(), error =>
        {
            hasFailed = true;
            Log.Error($"The song catalog can't be read, and is fetched again: {error}");
        });

        async Task<IMusicContentService> LoadCatalog()
        {
            var country = await Modules.Geo.Geo.GetCountryAsync(typeof(IMusicContentService));
            if (hasFailed)
                await provider.Reload();
            var service = await new MusicContentService().Begin(provider, strumming, country);
            // Free the lists of songs of all countries, which take two thirds of a large catalog. The service has
            // read the learner's.
            provider.SongCatalog?.Remove("locales");
            return service;
        }
    }

    /// <summary>Creates the search index. It can be used at once, but finds songs only once the catalog has
    /// loaded.</summary>
    private static MusicContentIndex CreateSearchIndex()
    {
        MusicContentIndex index = new();
        Load().LogErrors();
        return index;

        async Task Load()
        {
            await ServiceManager.DependOn<IMusicContentService>(typeof(MusicContentIndex));
            var provider = await ServiceManager.DependOn<IMusicContentProvider>(typeof(MusicContentIndex));
            await index.Begin(provider);
            // Free these parts of the document, since the service and the index have read them.
            provider.SongCatalog?.Remove("songs");
            provider.SongCatalog?.Remove("artists");
        }
    }
}
