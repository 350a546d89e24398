/*
 * Builds the scene of a playlist's page and switches it between two states: a list of song cards
 * to play, and a list to reorder. The constructor creates both under one object; ModelDidUpdate
 * then activates at most one of them, depending on the page's URL. StartStep connects the card
 * list to the model, whose cards are drawn with Templates. The buttons only raise events on
 * SceneData and change nothing themselves.
 */
using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The content of a playlist's page, with its songs to play or to reorder.</summary>
public sealed class PlaylistViewContent : PlaylistLink.Content, IFavouriteContext, ICardActionContext
{
    /// <summary>
    /// PlaylistView writes these keys into the page's JSON, so both sides have to use the same
    /// constants.
    /// </summary>
    public const string PlaylistIdKey = "playlist_id";
    public const string PlaylistTitleKey = "playlist_title";
    public const string PlaylistTypeKey = "playlist_type";
    public const string PlaylistChordsKey = "playlist_chords";
    public const string PlaylistEmptyKey = "playlist_empty";
    public const string PlaylistTypeFavorites = "favorites";
    public const string PlaylistTypeUser = "user";
    /// <summary>
    /// Serves twice: as a value of PlaylistTypeKey and as the name of the query parameter that
    /// opens the page for reordering.
    /// </summary>
    public const string PlaylistTypeReorder = "reorder";

    private const float Top = 52;

    private readonly ContentBrowserMixin _browser;
    private readonly PlaylistReorderList _reorderList;
    private readonly SceneObject _songList;
    private readonly SceneObject _reorderPage;

    public PlaylistViewContent(IAssetProvider assets)
    {
        Assets = assets;
        _songList = CardList.Build(
            Templates, Anchored.Inside(0, Top, 0, 0), out _browser, background: PlaylistPage.BackgroundColourAt(Top));
        var cards = PlaylistReorderList.Build(assets, Anchored.Inside(0, Top, 0, 0), out _reorderList);
        // Stays inactive until ModelDidUpdate sees the reorder parameter. The title bar is a
        // child, so that the title and the Done button come and go with the list.
        _reorderPage = new("Ordering", active: false)
        {
            RectNode.Fill(),
            new SceneObject("Title bar")
            {
                Anchored.Top(Top), new MatchListWidth(),
                Parts.Text(
                    "Drag the songs", "Heading 3", Anchored.Top(Buttons.IconSize, 8, 60),
                    align: HorizontalAlignment.Center, vertical: VerticalAlignment.Middle),
                Buttons.Link("Done", OnBack, Anchored.TopRight(PageFrame.Margin, 8, 80, Buttons.IconSize)),
            },
            cards,
        };
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this,
            new SceneObject("Head")
            {
                Anchored.Top(Top), new MatchListWidth(),
                Buttons.Back(OnBack),
            },
            _songList, _reorderPage,
        };
    }

    public IMutableObservable<IAssocable<string, DateTime>> Favourites { get; } =
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites();

    public IAssetProvider Assets { get; }

    public bool Animated { get; set; }

    /// <summary>
    /// The header names must equal the types that PlaylistView.CreateSongCards sets. Both headers
    /// share a renderer and differ only in height.
    /// </summary>
    private static ContentItemTemplate[] Templates =>
    [
        new("playlist_header", PlaylistHeaderRenderer.Build, PlaylistHeaderRenderer.Height),
        new("empty_header", PlaylistHeaderRenderer.Build, PlaylistHeaderRenderer.EmptyHeight),
        new("song", SongCardRenderer.Build, SongCardRenderer.Height, IsColumnItem: true),
        new("empty_fav", EmptyFavoriteCardRenderer.Build, EmptyFavoriteCardRenderer.Height),
    ];

    public void OnPlayAll() => SceneData.OnPlayAll.Raise();

    public void OnShare() => SceneData.OnShare.Raise();

    public void OnEdit() => SceneData.OnEdit.Raise();

    public void OnBack() => SceneData.OnBack.Raise();

    public void TriggerAction(string cardId, object parameters) =>
        SceneData.OnTriggerAction.Raise(cardId, parameters);

    /// <summary>Adds the total duration of the songs to a label, once it is known.</summary>
    public async Task CalculateAndDisplayTotalDuration(TextLabel label, IReadOnlyCollection<string> songs)
    {
        // The label stays as it is if the service is missing or the total is empty. The time is
        // appended to the text that the label has after the wait, so a second call for the same
        // label would add it again.
        if (ServiceManager.GetInstance<IMusicContentService>() is { } content
            && await Stage.GetState<PlaylistDuration>().FormatTotal(content, songs) is { Length: > 0 } time)
        {
            label.Text += $" \u00b7 {time}";
        }
    }

    protected override void StartStep() =>
        _browser.Connect(Observable!.Cursor(static IContentData (page) => page), this);

    /// <summary>Shows the songs to play or to reorder. Nothing is shown before a playlist is opened, such as while the
    /// learner is asked whether to add a shared one.</summary>
    protected override void ModelDidUpdate(BrowserWithSongsViewModel newValue)
    {
        base.ModelDidUpdate(newValue);
        var url = Url.Parse(newValue.Url ?? "");
        // For play/playlist?id=p1&reorder=true the id is p1, the reorder page is active and the
        // song list isn't. Without reorder it is the other way round. A null URL leaves both
        // inactive and the id empty.
        _reorderList.PlaylistId = url.GetQueryFirstParameter("id") ?? "";
        _reorderPage.Active = url.QueryContains(PlaylistTypeReorder);
        _songList.Active = newValue.Url is not null && !_reorderPage.Active;
    }
}
