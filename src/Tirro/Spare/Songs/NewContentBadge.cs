using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Shows its object until the learner has opened a page. Before it is known what they have opened it shows
/// nothing.</summary>
public sealed class NewContentBadge : LifecycleBehaviour
{
    public required IAssetProvider PageAssets { get; init; }

    public required string ContentUrl { get; init; }

    public void UpdateContentVisitState(ContentState state) => Object.Active = state != ContentState.Visited;

    protected override void StartStep()
    {
        Object.Active = false;
        Begin().LogErrors();
    }

    private async Task Begin()
    {
        var page = await PageAssets.Json(ContentUrl);
        var id = page["content_tracking"]["content_id"].AsText;
        if (id.Length > 0 && Exists)
            SubscribeUntilDestroy(CoreModelLocator.CoreModel.Cursor(model => model.ProfileLoaded
                ? model.ContentVisits.GetContentVisitState(id) : ContentState.Visited), UpdateContentVisitState);
    }
}
