using System.Web;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Browser;

using Orvo.Core;

/// <summary>All lists of the learner: the favourites first, then the one changed last.</summary>
public sealed class PlaylistBrowserView : LifecycleBehaviour, ICardActionContext
{
    public required ContentBrowserMixin Browser { get; init; }

    public required IAssetProvider Assets { get; init; }

    public bool Animated { get; set; }

    public static SceneObject Build(IAssetProvider assets)
    {
        var list = CardList.Build(
            [
                new("favorites", PlaylistCardRenderer.Build, PlaylistCardRenderer.Height, IsColumnItem: true),
                new("playlist", PlaylistCardRenderer.Build, PlaylistCardRenderer.Height, IsColumnItem: true),
            ],
            Place.Inside(0, PageFrame.TitleHeight, 0, 0), out var browser);
        return new("Playlists")
        {
            RectNode.Fill(), PageFrame.Ground(), new PlaylistBrowserView { Browser = browser, Assets = assets }, list,
            PageFrame.TitleBar("Your playlists", RouterSingleton.GoBack).With(Buttons.Icon(
                "plus", static () => CreateNewPlaylist().LogErrors(),
                Place.Right(8, Buttons.IconSize, Buttons.IconSize), "text-primary")),
        };
    }

    public void TriggerAction(string id, object parameters)
    {
        if (parameters is not PlaylistAction.SelectPlaylist)
            return;
        if (id == MySongData.FavoriteListId)
            RouterSingleton.PushUrl("play/favorites?heading=Your+favourites");
        else if (PlaylistChooser.Playlists.Value.TryGetValue(id, out var playlist))
            RouterSingleton.PushUrl($"play/playlist?id={id}&heading={HttpUtility.UrlEncode(playlist.name)}");
    }

    internal static JsonNode RenderPlaylists(MySongData songs)
    {
        var favourites = JsonNode.Object(
            ("id", MySongData.FavoriteListId), ("songs", songs.Favourites.Keys.ToJsonArray()), ("type", "favorites"));
        var playlists = songs.Playlists.OrderByDescending(static list => list.Value.Modified).Select(static list =>
            JsonNode.Object(
                ("id", list.Key), ("name", list.Value.name), ("songs", list.Value.Songs.ToJsonArray()),
                ("type", "playlist")));
        return JsonNode.Object(("content", JsonNode.Array([favourites, .. playlists])));
    }

    /// <summary>The cards tell of songs, so they wait for the catalogue.</summary>
    protected override void StartStep() =>
        ServiceManager.DependOn<IMusicContentService>(typeof(PlaylistBrowserView)).Then(_ =>
        {
            if (Exists)
                Browser.Connect(
                    CoreModelLocator.CoreModel.Cursor(static IContentData (model) =>
                        new BrowserPageData(RenderPlaylists(model.MySongs))),
                    this);
        });

    private static async Task CreateNewPlaylist()
    {
        if (await PlaylistChooser.PromptForName("Give your playlist a name", "", false) is { } name)
            PlaylistChooser.CreatePlaylist(name, []);
    }
}
