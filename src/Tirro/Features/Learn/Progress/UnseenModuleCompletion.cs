using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Learn;

/// <summary>Completes a module if the learner has finished its last lesson without returning to the module's page, for
/// example because they closed the program.</summary>
internal sealed class UnseenModuleCompletion(IAssetProvider pages, ContentVisitStateController visits)
{
    private bool _hasShownPending;

    /// <summary>Looks for a finished module that isn't recorded as completed, when Home or the path is
    /// opened.</summary>
    public void OnPageOpened(string url)
    {
        if (Url.Parse(url).Path.Trim('/') is not ("home" or "learn"))
            return;
        if (!_hasShownPending)
            ModuleCompletedPopup.OpenPending();
        _hasShownPending = true;
        CompleteFinishedModule().LogErrors();
    }

    private async Task CompleteFinishedModule()
    {
        if (ActivityDataManager.Instance is not { } path)
            return;
        await path.DataLoaded;
        var finished = path.GetCollectionNamesForLearningPath(path.GetTuningType()).FirstOrDefault(module =>
            path.IsModuleCompleted(module)
            && visits.ContentState.Value.GetCollectionCompletionState(module) != CompletionState.Completed);
        if (finished is not null)
            visits.ScanContent(await pages.Json($"learn/{finished}.json"));
    }
}
