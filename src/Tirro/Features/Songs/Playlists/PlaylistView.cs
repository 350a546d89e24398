using Modules.Content.Music;
using Modules.Init;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The view of a playlist's page: finds the songs of the playlist or of the favourites, and handles the page's
/// buttons.</summary>
public sealed class PlaylistView : PlaylistLink.SceneView, IPageOpened
{
    private readonly Observable<Visit?> _visit = new(null);
    private readonly Observable<IMusicContentService?> _musicService = new(null);

    /// <summary>The page that was rendered last, and what it was made from.</summary>
    private ((object?, Visit?, IMusicContentService?) From, JsonNode? Page) _rendered;

    public bool IsForFavourites { get; init; }

    public string PlaylistId => _visit.Value?.PlaylistId ?? "";

    /// <summary>How the page was opened. The number is different each time, so that the list is redrawn even if it is
    /// the same playlist.</summary>
    private sealed record Visit(int Number, string Url, string PlaylistId, bool IsReordering);

    /// <summary>Creates the model. Only the learner's songs can be changed; the cards follow from them.</summary>
    public override IMutableObservable<BrowserWithSongsViewModel> CreateViewModel() =>
        CoreModelLocator.CoreModel.CursorMySongs().ZipWith(
            _visit.Zip(_musicService),
            (songs, sources) => new BrowserWithSongsViewModel(
                songs, RenderContent(songs, sources.Item1, sources.Item2), sources.Item1?.Url),
            static page => page.Songs);

    /// <summary>Opens a playlist, or imports a shared one. While the import asks the learner, the page stays as it
    /// was.</summary>
    public void Opened(Url url)
    {
        if (url.QueryContains(PlaylistSharing.UrlParameterName))
        {
            PlaylistSharing.ReceiveSharedPlaylist(url).LogErrors();
        }
        else
        {
            _visit.Value = new(
                (_visit.Value?.Number ?? 0) + 1, $"{url}",
                IsForFavourites ? MySongData.FavoriteListId : url.GetQueryFirstParameter("id") ?? "",
                url.QueryContains(PlaylistViewContent.PlaylistTypeReorder));
        }
    }

    public void OnPlayAll()
    {
        if (_musicService.Value is { } content &&
            ScanExistingSongs(content, CoreModelLocator.CoreModel.Value.MySongs).FirstOrDefault() is { } first)
        {
            RouterSingleton.PushUrl(
                $"{ActivityUrl.GetPlayerUrl(first)}?index=0&{ActivityUrl.ModeParameter}={ActivityUrl.PlayMode}"
                + $"&playlist={PlaylistId}");
        }
    }

    public async Task OnEdit()
    {
        const string rename = "0", order = "1", delete = "2";
        var exists = PlaylistChooser.PlaylistModel.Value.TryGetValue(PlaylistId, out var playlist);
        var name = exists ? playlist.name : "";
        var choice = await SheetFrame.Show("Edit", sheet =>
        [
            Sections.Heading(name),
            Menus.Card("Ways",
            [
                Menus.Action("edit", "Rename playlist", () => sheet.Dismiss(rename), hasSubmenu: true),
                .. exists && playlist.Songs.Skip(1).Any()
                    ? [Menus.Action("sort", "Change the order", () => sheet.Dismiss(order), hasSubmenu: true)]
                    : Array.Empty<SceneObject>(),
                Menus.Action("trash", "Delete playlist", () => sheet.Dismiss(delete), hasSubmenu: true),
            ]),
        ]);
        if (choice == rename)
        {
            await RenamePlaylist(name);
        }
        else if (choice == order)
        {
            await RouterSingleton.PushUrl(
                $"play/playlist?id={PlaylistId}&{PlaylistViewContent.PlaylistTypeReorder}=true");
        }
        else if (choice == delete)
        {
            await DeletePlaylist(name);
        }
    }

    /// <summary>Keeps the content, so that the learner finds the page as it was when they come back.</summary>
    protected override void StartStep()
    {
        ShowContent = true;
        ServiceManager.DependOn<IMusicContentService>(typeof(PlaylistView))
            .Then(content => _musicService.Value = content);
    }

    /// <summary>Renders the page and caches the result. A song whose heart was removed stays until the page is opened
    /// again, in case that was a mistake.</summary>
    private JsonNode? RenderContent(MySongData songs, Visit? visit, IMusicContentService? content)
    {
        if (visit is null || content is null)
            return null;
        if (_rendered.From != (songs.Playlists, visit, content))
            _rendered = ((songs.Playlists, visit, content), CreateSongCards(content, songs, visit.IsReordering));
        return _rendered.Page;
    }

    /// <summary>Returns the ids of the playlist's songs, without those that aren't offered at the moment.</summary>
    private IEnumerable<string> ScanExistingSongs(IMusicContentService content, MySongData songs) =>
        songs.GetPlaylistOrFavorites(PlaylistId).Songs.Where(content.IsOffered);

    /// <summary>Describes the page's cards in JSON. The links of the songs contain the playlist, so that its next song
    /// can follow.</summary>
    private JsonNode CreateSongCards(IMusicContentService content, MySongData songs, bool isReordering)
    {
        var list = songs.GetPlaylistOrFavorites(PlaylistId);
        // A link may lead to a deleted playlist.
        var exists = IsForFavourites || songs.Playlists.ContainsKey(PlaylistId);
        JsonNode[] cards = [.. content.CreateSongCards(list.Songs, false)];
        foreach (var (index, card) in cards.Index())
            card["link"] = $"{card["link"].AsText}?playlist={PlaylistId}&index={index}";

        var chords = PlaylistCardRenderer.ScanPlaylistForChords(content, ScanExistingSongs(content, songs));
        PlaylistHeaderItem header = new()
        {
            Type = IsForFavourites && cards.Length == 0 ? "empty_header" : "playlist_header",
            Id = "header",
        };
        return JsonNode.Object(
            ("fetched_from", PlaylistId), (PlaylistViewContent.PlaylistIdKey, PlaylistId),
            (PlaylistViewContent.PlaylistTitleKey,
                IsForFavourites ? "Favourites" : exists ? list.name : "Not there any more"),
            (PlaylistViewContent.PlaylistTypeKey, IsForFavourites ? PlaylistViewContent.PlaylistTypeFavorites
                : isReordering ? PlaylistViewContent.PlaylistTypeReorder : PlaylistViewContent.PlaylistTypeUser),
            (PlaylistViewContent.PlaylistChordsKey, string.Join(' ', chords.Order(StringComparer.Ordinal))),
            (PlaylistViewContent.PlaylistEmptyKey, cards.Length == 0),
            ("content", JsonNode.Array([header.ToJson(), .. cards.Length > 0 ? cards : [CreateEmptyCard(exists)]])));
    }

    private JsonNode CreateEmptyCard(bool exists)
    {
        var (topic, body, icon) = IsForFavourites
            ? ("No favourites yet", "Tap the heart on a song\nto find it here again", "heart")
            : !exists ? ("This playlist was deleted", "Its songs are all still here", "playlist")
            : ("There are no songs on this playlist", "Tap the three dots on a song to add it\nto your playlist",
                "three-dots");
        return new EmptyListItem(topic, body, "Browse popular songs", "play/?m=minimized", icon)
        {
            Id = "empty",
        }.ToJson();
    }

    private async Task RenamePlaylist(string name)
    {
        if (await PlaylistChooser.PromptForName("Rename playlist", name, true) is { } answer)
            PlaylistChooser.PlaylistModel.Cursor(PlaylistId).Swap(playlist => playlist?.Value.Rename(answer));
    }

    private async Task DeletePlaylist(string name)
    {
        var id = PlaylistId;
        var result = await ModalPopup.ShowOnPage(
            PopupFrame.Medal("trash"), $"Delete {name}?", "Its songs stay where they are.", "Cancel", "Delete");
        if (result.index != 1 || !PlaylistChooser.PlaylistModel.Value.TryGetValue(id, out var playlist))
            return;
        PlaylistChooser.PlaylistModel.Swap(lists => lists.Dissoc(id));
        // Removes the playlist and songs opened from it from the history.
        string[] history = [.. RouterSingleton.Bookmark.Where(url => !BelongsTo(id, Url.Parse(url)))];
        RouterSingleton.Bookmark = history.Length > 0 ? history : ["play/"];
        UndoToast.Show($"Deleted: {name}", "trash", () => PlaylistChooser.Save(id, playlist));
    }

    private static bool BelongsTo(string playlist, Url url) =>
        url.GetQueryFirstParameter("playlist") == playlist
        || url.Path.StartsWith("play/playlist", StringComparison.Ordinal)
            && url.GetQueryFirstParameter("id") == playlist;
}
