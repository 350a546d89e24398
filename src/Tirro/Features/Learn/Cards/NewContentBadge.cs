/*
 * Marks a link to a page that the learner hasn't visited. On start it loads the page's JSON to
 * find its content id, then follows that id's visit state and switches the dot with each update.
 */
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learn;

/// <summary>A dot that is shown until the learner has opened a page. It is hidden until the profile is
/// loaded.</summary>
public sealed class NewContentBadge : LifecycleBehaviour
{
    private NewContentBadge() { }

    public required IAssetProvider PageAssets { get; init; }

    public required string ContentUrl { get; init; }

    public static SceneObject Build(RectNode rect, IAssetProvider pageAssets, string contentUrl) => new("New content")
    {
        rect, new NewContentBadge { PageAssets = pageAssets, ContentUrl = contentUrl },
        NewDot.Build(RectNode.Fill()),
    };

    /// <summary>
    /// Children[0] is the dot, the only child object that Build adds.
    /// </summary>
    public void UpdateContentVisitState(ContentState state) => Object.Children[0].Active = state < ContentState.Visited;

    protected override void StartStep() => TrackVisits().LogErrors();

    private async Task TrackVisits()
    {
        var page = await PageAssets.Json(ContentUrl);
        var id = page["content_tracking"]["content_id"].AsText;
        // The badge may have been destroyed while the page was loading, and without an id there is
        // no state to follow.
        if (id.Length > 0 && Exists)
        {
            SubscribeUntilDestroy(CoreModelLocator.CoreModel.Cursor(model => model.ProfileLoaded
                ? model.ContentVisits.GetContentVisitState(id) : ContentState.Visited), UpdateContentVisitState);
        }
    }
}
