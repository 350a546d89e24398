using Modules.Content.Music;
using Modules.Init;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The actions that the card of a playlist requests from its page.</summary>
public enum PlaylistAction
{
    SelectPlaylist,
}

[GenerateJson("playlist", "favorites", PlaylistBrowserView.OnlyFavouritesType)]
internal sealed partial record PlaylistItem(string Name = "") : CardItem
{
    /// <summary>The ids of its songs.</summary>
    public IReadOnlyList<string> Songs { get; init; } = [];
}

/// <summary>The card of a playlist, with its name, the number of its songs, and their chords.</summary>
public sealed class PlaylistCardRenderer : ContentItemRenderer
{
    public const float Height = 86;

    private const int MaxChords = 5;
    private const float TextLeft = 82;
    private const float TextRight = 44;

    private Action? _select;

    private PlaylistCardRenderer() { }

    public static SceneObject Build()
    {
        PlaylistCardRenderer card = new();
        return CardBackground.Build(
            "Playlist card", Anchored.Top(Height), Cards.Radius, card, () => card._select?.Invoke());
    }

    /// <summary>Builds the card for a page with no other one. On a wide screen it is centred.</summary>
    public static SceneObject BuildCentred()
    {
        PlaylistCardRenderer card = new();
        return new("Only playlist")
        {
            Anchored.Top(Height), new Group(), card, CardBackground.Build(
                "Playlist card", RectNode.Fill(), Cards.Radius, () => card._select?.Invoke(), card.Body)
                .With(new MaxFormWidth { Margin = 0 }),
        };
    }

    internal static string FormatSongCount(int songs) =>
        songs switch { 0 => "No songs", 1 => "1 song", _ => $"{songs:N0} songs" };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        PlaylistItem item = new(json);
        _select = () => (context as ICardActionContext)?.TriggerAction(item.Id, PlaylistAction.SelectPlaylist);
        var content = ServiceManager.GetInstance<IMusicContentService>();
        string[] songs = content is null ? [] : [.. item.Songs.Where(content.IsOffered)];
        UpdatePlaylistData(item, songs, content is null ? [] : ScanPlaylistForChords(content, songs));
    }

    /// <summary>Returns the chords of some songs, in the order of the songs.</summary>
    internal static string[] ScanPlaylistForChords(IMusicContentService content, IEnumerable<string> songs) =>
    [
        .. songs.SelectMany(song => content.MusicAttributesForSong(content.SongForId(song)).Chords)
            .Distinct(),
    ];

    private void UpdatePlaylistData(PlaylistItem item, string[] songs, string[] chords)
    {
        var isFavourites = item.Id == MySongData.FavoriteListId;
        // Without chords, the text is centred.
        var top = chords.Length == 0 ? 22 : 9;
        Body.ReplaceChildren(
            // The same colours as on the playlist's page, which sorts the chords by name.
            PlaylistPicture.Build(
                Anchored.Left(10, 60, 60), isFavourites, [.. chords.Order(StringComparer.Ordinal)]),
            Parts.Line(isFavourites ? "Favourites" : item.Name, "Title 2", Line(top, 24)),
            Parts.Line(FormatSongCount(songs.Length), "Caption 2", Line(top + 24, 17)),
            ChordTagRenderer.Render(Line(57, 20), chords, MaxChords),
            Parts.Icon("forward", Anchored.Right(16, 18, 18), "grey/400"));

        static RectNode Line(float top, float height) =>
            Anchored.Inside(TextLeft, top, TextRight, Height - top - height);
    }
}
