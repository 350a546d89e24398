using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Browser;

/// <summary>The pages of the learner's lists, put together.</summary>
internal static class PlaylistPage
{
    private const float Top = 52;

    private static ContentItemTemplate[] Templates =>
    [
        new("playlist_header", PlaylistHeaderRenderer.Build, PlaylistHeaderRenderer.Height),
        new("song", SongCardRenderer.Build, SongCardRenderer.Height, IsColumnItem: true),
        new("empty_fav", EmptyFavoriteCardRenderer.Build, EmptyFavoriteCardRenderer.Height),
    ];

    public static IReadOnlyList<PageEntry> Entries(IAssetProvider assets) =>
    [
        new("play/playlist", "Playlist", () => Build(assets, false)),
        new("play/favorites", "Favourites", () => Build(assets, true)),
        new("play/playlists", "Playlists", () => PlaylistBrowserView.Build(assets)),
    ];

    private static SceneObject Build(IAssetProvider assets, bool isForFavourites)
    {
        var list = CardList.Build(Templates, Place.Inside(0, Top, 0, 0), out var browser);
        var cards = PlaylistOrder.Build(assets, Place.Inside(0, Top, 0, 0), out var order);
        SceneObject ordering = new("Ordering", active: false)
        {
            RectNode.Fill(),
            Parts.Text(
                "Drag the songs", "Heading 3", Place.Top(Buttons.IconSize, 8, 60), align: HorizontalAlignment.Center,
                vertical: VerticalAlignment.Middle),
            Buttons.Link("Done", RouterSingleton.GoBack, Place.TopRight(PageFrame.Margin, 8, 80, Buttons.IconSize)),
            cards,
        };
        return new("Playlist")
        {
            RectNode.Fill(), PageFrame.Ground(),
            new SceneObject("Sky") { Place.Top(260), new RoundedImage { Gradient = Looks.Gradient("sunrise") } },
            new PlaylistView
            {
                Browser = browser, SongOrder = order, Modes = (ordering, list), Assets = assets,
                IsForFavourites = isForFavourites,
            },
            Buttons.Icon(
                "back", RouterSingleton.GoBack, Place.At(8, 8, Buttons.IconSize, Buttons.IconSize), "text-primary"),
            list, ordering,
        };
    }
}
