using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>The content of a page that shows cards from a JSON document, such as songs. It provides the learner's songs
/// to them.</summary>
public sealed class BrowserWithSongsContent(ContentBrowserMixin browser)
    : BrowserWithSongsLink.Content, IFavouriteContext, IMySongsModeContext, ICardActionContext
{
    public static IMutableObservable<MySongData> CursorSongs => CoreModelLocator.CoreModel.CursorMySongs();

    public IMutableObservable<IAssocable<string, DateTime>> Favourites { get; } = CursorSongs.CursorFavourites();

    public IMutableObservable<MySongsMode> MySongsMode { get; } = CursorSongs.CursorMySongsMode();

    public IAssetProvider Assets => SceneData.Assets;

    public bool Animated { get; set; }

    public void TriggerAction(string cardId, object parameters) =>
        SceneData.OnTriggerAction.Raise(cardId, parameters);

    protected override void StartStep() =>
        browser.Connect(Observable!.Cursor(static IContentData (page) => page), this);
}
