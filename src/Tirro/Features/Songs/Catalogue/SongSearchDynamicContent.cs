using Modules.Content.Music;
using Modules.Content.Search;
using Modules.Init;
using Orvo.Concurrency;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Songs;

/// <summary>Provides the JSON documents of the songs page by their URLs. If a URL contains a search, the document lists
/// the songs that match; all others are packaged files.</summary>
public abstract class SongSearchDynamicContent : AssetProviderObject
{
    /// <summary>How long a search waits for the popularity of songs, which only affects their order and isn't available
    /// offline.</summary>
    private static readonly TimeSpan PopularityTimeout = TimeSpan.FromSeconds(0.5);

    private Task<IReadOnlyDictionary<string, float>>? _popularity;
    private Task? _popularityTimeout;
    private WorkerThread? _searchWorker;
    private Routine? _idleTimer;
    private TirroModel? _learner;

    public required IAssetProvider StaticAssets { get; init; }

    /// <summary>The seconds without a search after which its thread ends.</summary>
    public float WorkerThreadTimeout { get; init; } = 5;

    /// <summary>The bonus of the most popular song, in matching trigrams.</summary>
    public float SearchBiasStrength { get; init; } = 1;

    /// <summary>The bonus of a song in which all chords are extended, if the learner prefers that.</summary>
    public float ExtendedChordBiasStrength { get; init; } = 0.5f;

    /// <summary>The tag that stands for all songs, and so doesn't filter.</summary>
    public string AllSongsTag { get; init; } = "All Songs";

    /// <summary>Where the database has the popularity of songs, below the version of its schema.</summary>
    public string SearchBiasRDBPath { get; init; } = "song_stats/freq";

    public override IAssetProvider Provider => StaticAssets;

    /// <summary>The model as it was when the latest search began, to be read on the thread of searches.</summary>
    protected TirroModel Learner => _learner ?? throw new InvalidOperationException("Nothing has been looked for yet.");

    /// <summary>Returns whether a chord has more than its basic notes, such as "C7".</summary>
    public static bool IsExtendedChord(string chord) => chord != MusicContentIndex.RootChord(chord);

    public override Promise<JsonNode> Json(string path)
    {
        var url = Orvo.UI.Url.Parse(path);
        return IsDynamicPage(url.Path, url.Query)
            ? Search(SearchParameters.From(url)).PromiseOnMainThread()
            : StaticAssets.Json(path);
    }

    protected abstract bool HasSongBeenOpened(string songKey);

    /// <summary>Creates the document that lists the results. It runs on the thread of searches.</summary>
    /// <param name="content">The catalogue.</param>
    /// <param name="parameters">What was searched for.</param>
    /// <param name="songIds">The songs that were found, the best first.</param>
    /// <param name="search">The search, which also explains why nothing was found.</param>
    private protected abstract JsonNode RenderSongCards(
        IMusicContentService content, SearchParameters parameters, IReadOnlyList<string> songIds, SongSearch search);

    /// <summary>Returns whether a URL contains a search.</summary>
    protected abstract bool IsDynamicPage(string baseUrl, ILookup<string?, string?>? queryParameters);

    private async Task<JsonNode> Search(SearchParameters parameters)
    {
        var services = ServiceManager.ResolveFor<SongSearchDynamicContent>();
        var content = await services.Service<IMusicContentService>();
        var index = await services.Service<MusicContentIndex>();
        await index.Built;
        _popularity ??= SongPopularity.Load(SearchBiasRDBPath, SearchBiasStrength);
        await Task.WhenAny(
            _popularity, _popularityTimeout ??= Task.Delay(PopularityTimeout, Stage.Running.Clock.Provider));
        _learner = CoreModelLocator.CoreModel.Value;
        parameters = parameters with
        {
            PreferExtendedChords = SearchParameters.ResolvePreferExtended(parameters.PreferExtendedChords),
        };
        SongSearch search = new(content, index, parameters, _learner.MySongs.HiddenSongs)
        {
            Popularity = _popularity.IsCompleted ? _popularity.Result : SongPopularity.None,
            HasBeenOpened = HasSongBeenOpened, BiasStrength = SearchBiasStrength,
            ExtendedChordBiasStrength = ExtendedChordBiasStrength, AllSongsTag = AllSongsTag,
        };
        return await GetWorker().ScheduleAndReturnToMainThread(
            () => RenderSongCards(content, parameters, search.Run(), search));
    }

    /// <summary>Returns the thread for searches, and lets it end some seconds after the latest one.</summary>
    private WorkerThread GetWorker()
    {
        _idleTimer?.Stop();
        _idleTimer = CoroutineHost.InvokeDelayed(WorkerThreadTimeout, () =>
        {
            _searchWorker?.Stop();
            _searchWorker = null;
        });
        return _searchWorker ??= new("SongSearchDynamicContent.Worker");
    }
}
