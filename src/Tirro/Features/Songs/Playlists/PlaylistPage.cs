/*
 * Assembles the scenes behind three routes: a playlist and the favourites, which share Build, and
 * the list of all playlists, made by BuildBrowser. In both methods a view finds the data, and its
 * ViewContainer creates the content that shows it inside an empty object placed beside the view.
 * SceneData links the events of the content to the view, the router or other classes.
 */
using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Builds the pages of a playlist, of the favourites, and of all playlists.</summary>
internal static class PlaylistPage
{
    /// <summary>
    /// The drawn gradient and BackgroundColourAt both use this height, so that they agree: a y of
    /// 165 samples the middle.
    /// </summary>
    private const float TopGradientHeight = 330;

    /// <summary>The gradient at the top, warmer than on other pages.</summary>
    private static Gradient TopGradient =>
        new(Theme.Colour("accent1").WithAlpha(0.58f), Theme.Colour("accent1").WithAlpha(0));

    /// <summary>
    /// The names must match the types that RenderPlaylists gives its cards. The favourites share
    /// the columns with the playlists, but take a centred card of their own while there are no
    /// playlists.
    /// </summary>
    private static ContentItemTemplate[] PlaylistTemplates =>
    [
        new("favorites", PlaylistCardRenderer.Build, PlaylistCardRenderer.Height, IsColumnItem: true),
        new(PlaylistBrowserView.OnlyFavouritesType, PlaylistCardRenderer.BuildCentred, PlaylistCardRenderer.Height),
        new("playlist", PlaylistCardRenderer.Build, PlaylistCardRenderer.Height, IsColumnItem: true),
        new("none", static () => EmptyFavoriteCardRenderer.Build(CreatePlaylist), EmptyFavoriteCardRenderer.Height),
    ];

    /// <summary>Returns the background colour at a distance from the top of the page.</summary>
    public static Colour BackgroundColourAt(float y) =>
        PageFrame.BlendWithBackground(TopGradient.ColourAt(y / TopGradientHeight));

    public static IReadOnlyList<PageEntry> Entries(IAssetProvider assets) =>
    [
        new("play/playlist", "Playlist", () => Build(assets, false)) { KeepsTabBar = true },
        new("play/favorites", "Favourites", () => Build(assets, true)) { KeepsTabBar = true },
        new("play/playlists", "Playlists", () => BuildBrowser(assets)) { KeepsTabBar = true },
    ];

    private static SceneObject Build(IAssetProvider assets, bool isForFavourites)
    {
        SceneObject songs = new("Shown songs") { RectNode.Fill() };
        PlaylistView view = new()
        {
            IsForFavourites = isForFavourites,
            ViewContainer = new(
                songs, () => new PlaylistViewContent(assets).Object, VisibilityAndActiveStatus.Nothing),
        };
        // This is set after the view exists, because the handlers refer to it. They read
        // PlaylistId when an event is raised, so they act on the playlist that the view has at
        // that time.
        view.SceneData = new()
        {
            OnPlayAll = { view.OnPlayAll },
            OnShare = { () => PlaylistSharing.SharePlaylist(view.PlaylistId).LogErrors() },
            OnEdit = { () => view.OnEdit().LogErrors() },
            OnBack = { RouterSingleton.GoBack },
            OnTriggerAction = { (id, action) => SongContextMenu.TriggerCardAction(id, action, view.PlaylistId) },
        };
        return new("Playlist")
        {
            RectNode.Fill(), PageFrame.Background(),
            new SceneObject("Gradient")
            {
                Anchored.Top(TopGradientHeight), new RoundedImage { Gradient = TopGradient },
            },
            view, songs,
        };
    }

    /// <summary>
    /// Starts the dialogue without waiting and logs its errors, so that a card or button can use it
    /// as a plain callback.
    /// </summary>
    private static void CreatePlaylist() => PlaylistBrowserView.CreateNewPlaylist().LogErrors();

    private static SceneObject BuildBrowser(IAssetProvider assets)
    {
        SceneObject lists = new("Shown lists") { RectNode.Fill() };
        // The cards are inset by the height of the title, so that the bar doesn't cover the first
        // ones.
        return new("Playlists")
        {
            RectNode.Fill(), PageFrame.Background(),
            new PlaylistBrowserView
            {
                SceneData = new(assets) { OnTriggerAction = { PlaylistBrowserView.SelectPlaylist } },
                ViewContainer = new(
                    lists, static () => CardList.Build(
                        PlaylistTemplates, Anchored.Inside(0, PageFrame.TitleHeight, 0, 0), out var browser)
                        .With(new BrowserWithSongsContent(browser)),
                    VisibilityAndActiveStatus.Nothing),
            },
            lists,
            PageFrame.TitleBar("Your playlists", RouterSingleton.GoBack).With(new MatchListWidth()).With(Buttons.Icon(
                "plus", CreatePlaylist, Anchored.Right(8, Buttons.IconSize, Buttons.IconSize), "text-primary")),
        };
    }
}
