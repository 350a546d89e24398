using System.Web;
using Modules.Content.Music;
using Modules.Init;
using Tirro.Model;

namespace Tirro.Songs;

/// <summary>The view of the page that lists the learner's playlists: the favourites first, then the last
/// modified.</summary>
public sealed class PlaylistBrowserView : PlaylistBrowserLink.SceneView
{
    /// <summary>The type of the favourites' card while there are no other playlists.</summary>
    internal const string OnlyFavouritesType = "only_favorites";

    /// <summary>Whether the catalogue has loaded, which the cards need.</summary>
    private readonly Observable<bool> _hasCatalogue = new(false);

    /// <summary>Opens a playlist if its card asks for it.</summary>
    public static void SelectPlaylist(string id, object parameters)
    {
        if (parameters is not PlaylistAction.SelectPlaylist)
            return;
        if (id == MySongData.FavoriteListId)
            RouterSingleton.PushUrl("play/favorites?heading=Your+favourites");
        else if (PlaylistChooser.PlaylistModel.Value.TryGetValue(id, out var playlist))
            RouterSingleton.PushUrl($"play/playlist?id={id}&heading={HttpUtility.UrlEncode(playlist.name)}");
    }

    public override IMutableObservable<BrowserWithSongsViewModel> CreateViewModel() =>
        CoreModelLocator.CoreModel.CursorMySongs().ZipWith(
            _hasCatalogue,
            static (songs, hasCatalogue) =>
                new BrowserWithSongsViewModel(songs, hasCatalogue ? RenderPlaylists(songs) : null, ""),
            static page => page.Songs);

    internal static async Task CreateNewPlaylist()
    {
        if (await PlaylistChooser.PromptForName("Give your playlist a name", "", false) is { } name)
            PlaylistChooser.CreatePlaylist(name, []);
    }

    /// <summary>Describes the cards of the favourites and all playlists in JSON.</summary>
    internal static JsonNode RenderPlaylists(MySongData songs)
    {
        PlaylistItem favourites = new()
        {
            Type = songs.Playlists.Count == 0 ? OnlyFavouritesType : "favorites",
            Id = MySongData.FavoriteListId,
            Songs = [.. songs.Favourites.Keys],
        };
        var playlists = new PlaylistContent(songs.Playlists).Playlists
            .Select(static list => PlaylistContent.CreatePlaylistCard(list.Key, list.Value)).DefaultIfEmpty(EmptyCard);
        return JsonNode.Object(("content", JsonNode.Array([favourites.ToJson(), .. playlists])));
    }

    private static JsonNode EmptyCard => new EmptyListItem(
        "No playlists yet", "Put songs together for an evening,\na trip or a friend", "New playlist", Icon: "playlist")
    {
        Type = "none",
        Id = "none",
    }.ToJson();

    protected override void StartStep()
    {
        ShowContent = true;
        ServiceManager.DependOn<IMusicContentService>(typeof(PlaylistBrowserView))
            .Then(_ => _hasCatalogue.Value = true);
    }
}
