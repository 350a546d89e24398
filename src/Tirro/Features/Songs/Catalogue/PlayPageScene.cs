/*
 * Puts a view that owns the search and a loader that fetches its content on one page object. Each
 * fetched document passes through the view's scroll handling, which decides whether the page opens
 * at its top.
 */
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>Builds the page on which learners find songs.</summary>
internal static class PlayPageScene
{
    public static SceneObject Build(TirroSongSearchDynamicContent assets)
    {
        SceneObject page = new("Songs") { RectNode.Fill() };
        PlayPageView view = new()
        {
            SceneData = new(assets)
            {
                OnTriggerAction =
                {
                    static (id, action) => SongContextMenu.TriggerCardAction(id, action, null),
                    PlayPageView.TriggerCardAction,
                },
            },
            ViewContainer = new(
                page, static () => new PlayPageViewContent().Object, VisibilityAndActiveStatus.Nothing),
        };
        page.Add(view);
        // The view looks up this loader on its own object and throws if it finds none, so both
        // belong on the same page.
        page.Add(new ContentLoaderMixin
        {
            DefaultUrl = "play.json", ListenToUrl = true, OnContentFetched = { view.RestoreScrollPosition },
        });
        return page;
    }
}
