using Modules.Content.Music;
using Modules.Content.Search;
using Modules.Init;
using Orvo.Concurrency;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Browser;

/// <summary>Answers addresses that contain a search with a page of songs, and all others with packaged pages.</summary>
public abstract class SongSearchDynamicContent : AssetProviderObject
{
    /// <summary>How long to wait for the popularity, which only affects the order and isn't available
    /// offline.</summary>
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(0.5);

    private Task<IReadOnlyDictionary<string, float>>? _searchBias;
    private Task? _biasTimeout;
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

    public string AllSongsTag { get; init; } = "All Songs";

    public string SearchBiasRDBPath { get; init; } = "song_stats/freq";

    public override IAssetProvider Provider => StaticAssets;

    /// <summary>The learner's data at the latest search. Searches run on another thread.</summary>
    protected TirroModel Learner => _learner ?? throw new InvalidOperationException("Nothing has been looked for yet.");

    public static bool IsExtendedChord(string chord) => chord != MusicContentIndex.RootChord(chord);

    public override Promise<JsonNode> Json(string path)
    {
        var url = Orvo.UI.Url.Parse(path);
        return IsDynamicPage(url.Path, url.Query)
            ? Search(SearchParameters.From(url)).PromiseOnMainThread()
            : StaticAssets.Json(path);
    }

    protected abstract bool HasSongBeenOpened(string songKey);

    /// <summary>Creates the page of results, on another thread. With `isGuess` the songs are only similar to the
    /// text.</summary>
    protected abstract JsonNode RenderSongCards(
        IMusicContentService content, SearchParameters parameters, IReadOnlyList<string> songIds, bool isGuess,
        Func<string> getEmptySearchResultMessage);

    protected abstract bool IsDynamicPage(string baseUrl, ILookup<string?, string?>? queryParameters);

    private async Task<JsonNode> Search(SearchParameters parameters)
    {
        var services = ServiceManager.ResolveFor<SongSearchDynamicContent>();
        var content = await services.Service<IMusicContentService>();
        var index = await services.Service<MusicContentIndex>();
        await index.Built;
        _searchBias ??= SongPopularity.Load(SearchBiasRDBPath, SearchBiasStrength);
        await Task.WhenAny(_searchBias, _biasTimeout ??= Task.Delay(Timeout, Stage.Running.Clock.Provider));
        _learner = CoreModelLocator.CoreModel.Value;
        parameters = parameters with
        {
            PreferExtendedChords = SearchParameters.ResolvePreferExtended(parameters.PreferExtendedChords),
        };
        SongSearch search = new(content, index, parameters, _learner.MySongs.HiddenSongs)
        {
            Popularity = _searchBias.IsCompleted ? _searchBias.Result : SongPopularity.None,
            HasBeenOpened = HasSongBeenOpened, BiasStrength = SearchBiasStrength,
            ExtendedChordBiasStrength = ExtendedChordBiasStrength, AllSongsTag = AllSongsTag,
        };
        return await Worker().ScheduleAndReturnToMainThread(
            () => RenderSongCards(content, parameters, search.Run(), search.IsGuess, search.EmptyMessage));
    }

    /// <summary>The thread for searches. It is kept for some seconds.</summary>
    private WorkerThread Worker()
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
