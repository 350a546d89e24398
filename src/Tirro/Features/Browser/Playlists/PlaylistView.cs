/*
 * Shows one playlist as a content page and lets the learner play, rename or delete it. Opened puts
 * the id from the address into an observable. Once the music service is there, Connect joins that
 * observable with the learner's songs, so that a change of either builds the page data anew
 * through CreateSongCards. The editing methods change PlaylistChooser.Playlists and draw nothing
 * themselves.
 */
using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Orvo.UI;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Browser;

using Orvo.Core;

/// One of the learner's playlists, or the favourites as one.
public sealed class PlaylistView : LifecycleBehaviour, IOpened, IFavouriteContext
{
    private const string NoFavourites =
        "You don't have any favourites yet\n\nTap the heart on a song to save it\nto your favourites";

    private const string NoSongs =
        "There are no songs on this playlist\n\nTap the three dots on a song to add it\nto your playlist";

    /// <summary>
    /// Observable, so that the page is built again when Opened sets another id after Connect has
    /// run.
    /// </summary>
    private readonly Observable<string> _playlistId = new("");
    /// <summary>
    /// Null until Connect has run; until then OnPlayAll does nothing.
    /// </summary>
    private IMusicContentService? _content;

    public required ContentBrowserMixin Browser { get; init; }

    public required IAssetProvider Assets { get; init; }

    public bool IsForFavourites { get; init; }

    public string PlaylistId => _playlistId.Value;

    public bool Animated { get; set; }

    public IMutableObservable<IAssocable<string, DateTime>> Favourites { get; } =
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites();

    public void Opened(Url address)
    {
        // The favourites ignore the address. For a playlist, an address without an id gives an
        // empty id, not null.
        _playlistId.Value = IsForFavourites ? MySongData.FavoriteListId : address.GetQueryFirstParameter("id") ?? "";
        if (address.QueryContains(PlaylistLink.UrlParameterName))
            PlaylistSharing.ReceiveSharedPlaylist(address).LogErrors();
    }

    public void OnPlayAll()
    {
        // Skips songs that the catalogue doesn't contain. If none is left, no player opens.
        if (_content is { } content &&
            SongsOf(content, CoreModelLocator.CoreModel.Value.MySongs).FirstOrDefault() is { } first)
            RouterSingleton.PushUrl($"karaoke/{first}/player/?index=0&mode=play_all&playlist={PlaylistId}");
    }

    public async Task OnEdit()
    {
        const string rename = "0", delete = "2";
        var name = PlaylistChooser.Playlists.Value.TryGetValue(PlaylistId, out var playlist) ? playlist.name : "";
        var choice = await SheetFrame.Show("Edit", sheet =>
        [
            Sections.Heading(name),
            Menus.Card("Ways",
                Menus.Action("edit", "Rename playlist", () => sheet.Dismiss(rename), leadsOn: true),
                Menus.Action("trash", "Delete playlist", () => sheet.Dismiss(delete), leadsOn: true)),
        ]);
        // Any other result of the sheet changes nothing.
        if (choice == rename)
            await RenamePlaylist(name);
        else if (choice == delete)
            await DeletePlaylist(name);
    }

    protected override void StartStep() =>
        ServiceManager.DependOn<IMusicContentService>(typeof(PlaylistView)).Then(Connect);

    private void Connect(IMusicContentService content)
    {
        _content = content;
        // The service may come only after this view is gone, and then there is nothing to connect.
        if (Exists)
            Browser.Connect(
                CoreModelLocator.CoreModel.Cursor(static model => model.MySongs).ZipWith(
                    _playlistId, IContentData (songs, id) => new BrowserPageData(CreateSongCards(content, songs), id)),
                this);
    }

    private IEnumerable<string> SongsOf(IMusicContentService content, MySongData songs) =>
        songs.GetPlaylistOrFavorites(PlaylistId).Songs.Where(song => content.SongCatalog?.Contains(song) == true);

    /// From a playlist's song one goes on to its next one.
    private JsonNode CreateSongCards(IMusicContentService content, MySongData songs)
    {
        var list = songs.GetPlaylistOrFavorites(PlaylistId);
        // The loop below adds the playlist and the place, counted from 0, so the second card's
        // link ends in "&index=1". It puts a "?" in front, so the link must come without a query.
        JsonNode[] cards = [.. content.CreateSongCards(list.Songs, false)];
        if (!IsForFavourites)
            foreach (var (place, card) in cards.Index())
                card["link"] = $"{card["link"].AsText}?playlist={PlaylistId}&index={place}";
        // Each chord is listed once, in an order that doesn't depend on the language: songs with
        // G, C and C, D give C, D, G.
        var chords = SongsOf(content, songs)
            .SelectMany(song => content.MusicAttributesForSong(content.SongForId(song)).Chords)
            .Distinct().Order(StringComparer.Ordinal);
        // Built before the hint for an empty list takes the place of the cards, so that "songs" is
        // then 0 and not 1.
        var header = JsonNode.Object(
            ("type", "playlist_header"), ("id", "header"), ("title", list.name), ("songs", cards.Length),
            ("chords", chords.ToJsonArray()), ("favorites", IsForFavourites));
        if (cards.Length == 0)
            cards =
            [
                JsonNode.Object(
                    ("type", "paragraph"), ("id", "empty"), ("content", IsForFavourites ? NoFavourites : NoSongs)),
            ];
        return JsonNode.Object(("fetched_from", PlaylistId), ("content", JsonNode.Array([header, .. cards])));
    }

    private async Task RenamePlaylist(string name)
    {
        // Without an answer the name stays. If the playlist has gone in the meantime, the swap
        // keeps it null.
        if (await PlaylistChooser.PromptForName("Rename playlist", name, true) is { } answer)
            PlaylistChooser.Playlists.Cursor(PlaylistId).Swap(playlist => playlist?.Value.Rename(answer));
    }

    private async Task DeletePlaylist(string name)
    {
        // Kept from before the question, so that the playlist named in it is deleted even if
        // PlaylistId changes while the popup is open.
        var id = PlaylistId;
        var result = await MessagePopup.Show($"Delete {name}?", "It will be gone forever.", "Delete", "Cancel");
        // Only the first button, "Delete", goes on.
        if (result.index != 0)
            return;
        PlaylistChooser.Playlists.Swap(lists => lists.Dissoc(id));
        RouterSingleton.GoBack();
    }
}
