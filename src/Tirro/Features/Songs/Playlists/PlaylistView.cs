using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Browser;

using Orvo.Core;

/// <summary>One of the learner's playlists, or the favourites as one.</summary>
public sealed class PlaylistView : LifecycleBehaviour, IOpened, IFavouriteContext, ICardActionContext
{
    private const string Reorder = "reorder";

    /// <summary>Each visit draws the list anew.</summary>
    private readonly Observable<(string PlaylistId, int Visit)> _shown = new(("", 0));

    private readonly PlayingTime _time = new();
    private IMusicContentService? _content;

    public required ContentBrowserMixin Browser { get; init; }

    public required PlaylistOrder SongOrder { get; init; }

    /// <summary>Seen while the order is changed, and otherwise.</summary>
    public required (SceneObject Ordering, SceneObject Playing) Modes { get; init; }

    public required IAssetProvider Assets { get; init; }

    public bool IsForFavourites { get; init; }

    public string PlaylistId => _shown.Value.PlaylistId;

    public bool Animated { get; set; }

    public IMutableObservable<IAssocable<string, DateTime>> Favourites { get; } =
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites();

    public void Opened(Url address)
    {
        if (address.QueryContains(PlaylistLink.UrlParameterName))
        {
            // The list that the learner was on still stands there, if there was one.
            Modes.Playing.Active &= PlaylistId.Length > 0;
            PlaylistSharing.ReceiveSharedPlaylist(address).LogErrors();
            return;
        }

        var id = IsForFavourites ? MySongData.FavoriteListId : address.GetQueryFirstParameter("id") ?? "";
        _shown.Value = (id, _shown.Value.Visit + 1);
        SongOrder.PlaylistId = PlaylistId;
        Modes.Ordering.Active = address.QueryContains(Reorder);
        Modes.Playing.Active = !Modes.Ordering.Active;
    }

    /// <summary>A song can be taken out of its list.</summary>
    public void TriggerAction(string cardId, object parameters)
    {
        if (parameters is SongCardActions.ContextMenu)
            SongContextMenu.OpenContextMenu(cardId, PlaylistId).LogErrors();
    }

    public void OnPlayAll()
    {
        if (_content is { } content &&
            SongsOf(content, CoreModelLocator.CoreModel.Value.MySongs).FirstOrDefault() is { } first)
            RouterSingleton.PushUrl($"karaoke/{first}/player/?index=0&mode=play_all&playlist={PlaylistId}");
    }

    /// <summary>Fills in how long the songs take, once that is known.</summary>
    public async Task ShowPlayingTime(TextLabel label, IReadOnlyCollection<string> songs)
    {
        if (_content is { } content && await _time.Of(content, songs) is { Length: > 0 } time)
            label.Text += $" \u00b7 {time}";
    }

    public async Task OnEdit()
    {
        const string rename = "0", order = "1", delete = "2";
        var isKnown = PlaylistChooser.Playlists.Value.TryGetValue(PlaylistId, out var playlist);
        var name = isKnown ? playlist.name : "";
        var choice = await SheetFrame.Show("Edit", sheet =>
        [
            Sections.Heading(name),
            Menus.Card("Ways",
            [
                Menus.Action("edit", "Rename playlist", () => sheet.Dismiss(rename), leadsOn: true),
                .. isKnown && playlist.Songs.Skip(1).Any()
                    ? [Menus.Action("sort", "Change the order", () => sheet.Dismiss(order), leadsOn: true)]
                    : Array.Empty<SceneObject>(),
                Menus.Action("trash", "Delete playlist", () => sheet.Dismiss(delete), leadsOn: true),
            ]),
        ]);
        if (choice == rename)
            await RenamePlaylist(name);
        else if (choice == order)
            await RouterSingleton.PushUrl($"play/playlist?id={PlaylistId}&{Reorder}=true");
        else if (choice == delete)
            await DeletePlaylist(name);
    }

    protected override void StartStep() =>
        ServiceManager.DependOn<IMusicContentService>(typeof(PlaylistView)).Then(Connect);

    /// <summary>A favourite whose heart was emptied stays until the learner leaves: the heart may have been hit by
    /// mistake.</summary>
    private void Connect(IMusicContentService content)
    {
        _content = content;
        if (Exists)
            Browser.Connect(
                PlaylistChooser.Playlists.ZipWith(_shown, IContentData (_, shown) => new BrowserPageData(
                    CreateSongCards(content, CoreModelLocator.CoreModel.Value.MySongs), shown.PlaylistId)),
                this);
    }

    private IEnumerable<string> SongsOf(IMusicContentService content, MySongData songs) =>
        songs.GetPlaylistOrFavorites(PlaylistId).Songs.Where(content.IsOffered);

    /// <summary>From a playlist's song one goes on to its next one.</summary>
    private JsonNode CreateSongCards(IMusicContentService content, MySongData songs)
    {
        var list = songs.GetPlaylistOrFavorites(PlaylistId);
        JsonNode[] cards = [.. content.CreateSongCards(list.Songs, false)];
        if (!IsForFavourites)
            foreach (var (place, card) in cards.Index())
                card["link"] = $"{card["link"].AsText}?playlist={PlaylistId}&index={place}";
        var chords = PlaylistCardRenderer.ScanPlaylistForChords(content, SongsOf(content, songs));
        var header = JsonNode.Object(
            ("type", "playlist_header"), ("id", "header"), ("title", list.name),
            ("songs", cards.Select(static card => card["id"]).ToJsonArray()), ("chords", chords.ToJsonArray()),
            ("favorites", IsForFavourites));
        if (cards.Length == 0)
            cards = [NoSongs()];
        return JsonNode.Object(("fetched_from", PlaylistId), ("content", JsonNode.Array([header, .. cards])));
    }

    private JsonNode NoSongs()
    {
        var (topic, body, icon) = IsForFavourites
            ? ("You don't have any favourites yet", "Tap the heart on a song to save it\nto your favourites list",
                "heart")
            : ("There are no songs on this playlist", "Tap the three dots on a song to add it\nto your playlist",
                "three-dots");
        return JsonNode.Object(
            ("type", "empty_fav"), ("id", "empty"), ("topic", topic), ("body", body), ("icon", icon),
            ("button", "Browse popular songs"), ("link", "play/?m=minimized"));
    }

    private async Task RenamePlaylist(string name)
    {
        if (await PlaylistChooser.PromptForName("Rename playlist", name, true) is { } answer)
            PlaylistChooser.Playlists.Cursor(PlaylistId).Swap(playlist => playlist?.Value.Rename(answer));
    }

    private async Task DeletePlaylist(string name)
    {
        var id = PlaylistId;
        var result = await MessagePopup.ShowOnPage($"Delete {name}?", "It will be gone forever.", "Cancel", "Delete");
        if (result.index != 1 || !PlaylistChooser.Playlists.Value.TryGetValue(id, out var playlist))
            return;
        PlaylistChooser.Playlists.Swap(lists => lists.Dissoc(id));
        RouterSingleton.GoBack();
        Undo.Offer($"Deleted: {name}", "trash", () => PlaylistChooser.Put(id, playlist));
    }
}
