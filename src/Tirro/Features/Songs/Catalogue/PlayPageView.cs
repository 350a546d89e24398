using Modules.Content.Music;
using Modules.Content.Search;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using static Orvo.Core.Extensions.Promise.Extensions;

namespace Tirro.Songs;

/// <summary>The view of the songs page: keeps the search in the page's URL, and adds the learner's own songs to the
/// page.</summary>
public sealed class PlayPageView : PlayPageLink.SceneView, IContentView, IPageOpened, IBackHandler
{
    private readonly MutableObservable<IContentData> _content = new(new BrowserPageData());
    private readonly MutableObservable<Prerequisites?> _prerequisites = new(null);

    /// <summary>Whether the page is sliding away. It doesn't change meanwhile, and neither does the card that was
    /// tapped.</summary>
    private readonly Observable<bool> _isLeaving = new();
    private List<string>? _hiddenSongs;

    /// <summary>The length of the history when the page was opened last, and whether the learner came back to
    /// it.</summary>
    private (int HistoryLength, bool IsBack) _lastVisit;

    /// <summary>The length of the history when the list of all songs was opened; -1 if a link has opened a
    /// search.</summary>
    private int _allSongsHistoryLength = -1;

    /// <summary>The page that was expanded last, and what it was made from.</summary>
    private ((JsonNode?, Prerequisites?, PlayPageMacros.LearnerData) From, JsonNode? Page) _expanded;

    public string GenreTagFile { get; init; } = "genre_carousel.json";

    public IMutableObservable<IContentData> ContentModel => _content;

    public IAssetProvider Assets => SceneData.Assets;

    private ContentLoaderMixin Loader => Object.Get<ContentLoaderMixin>()
        ?? throw new InvalidOperationException("The page of songs has nothing that loads it.");

    /// <summary>The catalogue, its search index, the genres and the cards of all songs. The genres may load later than
    /// the rest.</summary>
    private sealed record Prerequisites(
        MusicContentIndex? Index, IMusicContentService? Service, JsonNode? Genres, IReadOnlyList<JsonNode> Songs);

    /// <summary>Opens the list of all songs or a search. It remembers where the list was opened, since stepping back
    /// from a search leads there.</summary>
    public void Opened(Url url)
    {
        var historyLength = Object.GetAbove<PageView>()!.History.Count;
        _lastVisit = (historyLength, historyLength < _lastVisit.HistoryLength);
        if (!_lastVisit.IsBack && !PlayPageData.FromUrl($"{url}").IsSearch)
        {
            _allSongsHistoryLength = historyLength;
        }
        // Coming back from a song restores the search, and one more step back leads to all songs.
        else if (!_lastVisit.IsBack && _allSongsHistoryLength >= historyLength
            && $"{url}" != $"{Url.Parse(_content.Value.Url)}")
        {
            _allSongsHistoryLength = -1;
        }
        Loader.Load(url);
    }

    /// <summary>Returns from a search to the list of all songs, if the search was begun there.</summary>
    public bool StepBack()
    {
        if (_allSongsHistoryLength != RouterSingleton.Bookmark.Count
            || !PlayPageData.FromUrl(_content.Value.Url).IsSearch)
        {
            return false;
        }
        _lastVisit.IsBack = true;
        Loader.Load("");
        return true;
    }

    /// <summary>Sets how the page scrolls: to its top when it is opened, to its last position when the learner comes
    /// back.</summary>
    public void RestoreScrollPosition(JsonNode page)
    {
        var isSearch = PlayPageData.FromUrl(_content.Value.Url).IsSearch;
        page["place"] = isSearch ? $"songs {_lastVisit.HistoryLength}" : "songs";
        page["scroll_to_top"] = !_lastVisit.IsBack;
        _lastVisit.IsBack = false;
    }

    /// <summary>Saves the songs that were found as a playlist, if a card asks for it.</summary>
    public static void TriggerCardAction(string id, object parameter)
    {
        if (parameter is PlaylistData playlist)
            SaveSearchAsPlaylist(playlist).LogErrors();
    }

    /// <summary>Asks for a name, and saves the songs as a playlist.</summary>
    public static async Task SaveSearchAsPlaylist(PlaylistData playlist)
    {
        var title = $"Save {PlaylistCardRenderer.FormatSongCount(playlist.Songs.Count())} as a playlist";
        if (await PlaylistChooser.PromptForName(title, "", false) is { } name)
            _ = RouterSingleton.PushUrl("play/playlist?id=" + PlaylistChooser.CreatePlaylist(name, playlist.Songs));
    }

    /// <summary>Marks all new songs as seen.</summary>
    public static async Task MarkNewSongsAsVisited()
    {
        var index = await ServiceManager.DependOn<MusicContentIndex>(typeof(PlayPageView));
        await index.Built;
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(visits => index.SongsByKeyword("new")
            .Where(song => visits.GetSongVisitState(song) < ContentState.Visited)
            .Aggregate(visits, static (visited, song) => visited.WithSongVisitState(song, ContentState.Visited)));
    }

    /// <summary>Creates the model. Only the search can be changed; the cards follow from it.</summary>
    public override IMutableObservable<PlayPageViewModel> CreateViewModel() => _content.ZipWith(
        _prerequisites.Zip(CoreModelLocator.CoreModel.Cursor(PlayPageMacros.LearnerData.Of), _isLeaving),
        (page, sources) => new PlayPageViewModel(
            PlayPageData.FromUrl(page.Url),
            sources.Item3 ? _expanded.Page : ExpandPage(page.Content, sources.Item1, sources.Item2)),
        view => _content.Value.WithUrl(KeepHeading(view.Url)));

    /// <summary>Keeps the content, so that the learner finds the page as it was when they come back.</summary>
    protected override void StartStep()
    {
        ShowContent = true;
        SubscribeWhileEnabled(
            _content.Cursor(static page => page.Url), SaveSearchInUrl, ObservableSubscription.Cold);
        if (Object.GetAbove<PageView>() is { } page)
        {
            SubscribeUntilDestroy(page.OnWillDisappear, () => _isLeaving.Value = true);
            SubscribeUntilDestroy(page.OnDidDisappear, () => _isLeaving.Value = false);
            SubscribeUntilDestroy(page.OnCancelDisappear, () => _isLeaving.Value = false);
        }

        SetUp().LogErrors();
    }

    /// <summary>Writes the search to the current URL, so that it is restored on the way back. A URL with the
    /// same parameters in another order is kept, so that tapping the link again finds it.</summary>
    private static void SaveSearchInUrl(string? url)
    {
        var (current, target) = (
            Url.Parse(RouterSingleton.CurrentUrl), Url.Parse(PlayPageViewContent.SongsUrl + url));
        if (current.Path == PlayPageViewContent.SongsUrl && current.ToString() != target.ToString())
            RouterSingleton.ReplaceCurrentUrl(PlayPageViewContent.SongsUrl + url, route: false);
    }

    /// <summary>Keeps the heading of a list while the search changes. The parameters are sorted, as those of an opened
    /// URL. Otherwise, coming back to the search would load it again, with the songs in another order.</summary>
    private string KeepHeading(string? url) => Url.Parse(RouterSingleton.ReplaceUrlParameters(
        url ?? "", RouterSingleton.GetUrlParameters(url ?? "").Concat(
            RouterSingleton.GetUrlParameters(_content.Value.Url ?? "").Where(static pair => pair.Name == "heading"))))
        .ToString();

    /// <summary>Expands the macros of the page, and caches the result, since the model is read often and the page may
    /// have thousands of songs.</summary>
    private JsonNode? ExpandPage(JsonNode? document, Prerequisites? prerequisites, PlayPageMacros.LearnerData learner)
    {
        if (_expanded.From != (document, prerequisites, learner))
            _expanded = ((document, prerequisites, learner), ProcessContent(document, prerequisites, learner));
        return _expanded.Page;
    }

    private static JsonNode? ProcessContent(
        JsonNode? document, Prerequisites? prerequisites, PlayPageMacros.LearnerData learner)
    {
        if (document is null || prerequisites is not { Index: { } index, Service: { } service })
            return null;
        var page = JsonMacroExpand.PerformContentMacroExpansion(
            document, new PlayPageMacros(index, service, prerequisites.Songs, learner).Table);
        return page.With("genres", prerequisites.Genres ?? JsonNode.Object());
    }

    private async Task SetUp()
    {
        var services = ServiceManager.ResolveFor<PlayPageView>();
        var genres = PromiseRetryer(() => Assets.Json(GenreTagFile), static error => Log.Failure(error));
        var (index, service) = await services.Async<MusicContentIndex, IMusicContentService>();
        await index.Built;
        // Creating thousands of cards takes longer than a frame.
        var songs = await Task.Run(() => service.GetSharedSongCards(
            (service.SongCatalog?.Songs ?? []).Select(static song => song.Id), false).ToArray());
        Prerequisites prerequisites = new(index, service, genres.IsResolved ? genres.Value : null, songs);
        _prerequisites.Swap(_ => prerequisites);
        if (Exists)
        {
            SubscribeWhileEnabled(
                CoreModelLocator.CoreModel.Cursor(static model => model.MySongs.HiddenSongs), OnHiddenSongsChanged);
        }
        // The genres may load later than the songs.
        prerequisites = prerequisites with { Genres = await genres };
        _prerequisites.Swap(_ => prerequisites);
    }

    /// <summary>Reloads the page when the learner has hidden songs or shown them again.</summary>
    private void OnHiddenSongsChanged(List<string> hiddenSongs)
    {
        var isFirst = _hiddenSongs is null;
        if (hiddenSongs == _hiddenSongs)
            return;
        _hiddenSongs = hiddenSongs;
        if (!isFirst)
            Loader.Reload();
    }
}
