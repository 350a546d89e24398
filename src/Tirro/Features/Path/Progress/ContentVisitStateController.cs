using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Remembers what the learner has opened and finished, and tells when a lesson or a whole module is
/// done.</summary>
public sealed class ContentVisitStateController : SingletonBehaviour<ContentVisitStateController>
{
    /// <summary>The module's name.</summary>
    public SceneEvent<string> OnCollectionCompleted { get; } = new();

    /// <summary>The lesson's address.</summary>
    public SceneEvent<string> OnContentCompleted { get; } = new();

    /// <summary>The place of a task of the daily practice.</summary>
    public SceneEvent<int> OnPracticeSessionTaskCompleted { get; } = new();

    /// <summary>A module that leads on to another.</summary>
    public SceneEvent OnModuleCompleted { get; } = new();

    /// <summary>What the popup says, as the module's page has it.</summary>
    public SceneEvent<JsonNode> OnShowModuleCompletedPopup { get; } = new();

    public IMutableObservable<ContentVisitData> ContentState => CoreModelLocator.CoreModel.ContentVisitDataCursor();

    /// <summary>Only what can be learned leaves a trail; other pages remember by themselves whether they have greeted.
    /// What a lesson stands for, such as a song, is known from then on wherever else it is listed.</summary>
    public void OnNavigateToUrl(string url)
    {
        if (!ActivityAddress.Of(url).IsLearned)
            return;
        Visit(url);
        var lesson = ActivityDataManager.Instance?.GetNodeWithKey(Url.Parse(url).Path.TrimEnd('/'));
        if (lesson?["link"].AsText is { Length: > 0 } link)
            Visit(link);
    }

    public void OnCompleteContent(string url)
    {
        ContentState.Swap(visits => visits.WithContentVisitState(url, Model.ContentState.Completed));
        var address = ActivityAddress.Of(url);
        if (address.PracticeTask is { } task && address.IsPracticeOf(
            CoreModelLocator.CoreModel.Value.PracticeSessionData.CurrentPracticeSession.Timestamp))
        {
            OnPracticeSessionTaskCompleted.Raise(task);
        }

        if (!address.IsLesson)
            return;
        if (address.Collection is not null)
            ContentState.Swap(visits => visits.WithCollectionLessonCompleted(url));
        OnContentCompleted.Raise(url);
    }

    /// <summary>Reads which lessons a page lists: they are available now, and perhaps its module is completed. Nobody
    /// may change the page meanwhile.</summary>
    public void ScanContent(JsonNode content)
    {
        var tracking = content["content_tracking"];
        if (tracking.Kind != JsonKind.Object)
            return;
        ScanAsync().LogErrors();

        async Task ScanAsync()
        {
            var lessons = ActivityDataManager.Instance;
            // Back on the main thread, which nobody comes to any more once the program has ended.
            var scan = await Task.Run(() => ContentScan.Of(content, key => lessons?.GetNodeWithKey(key)));
            if (scan.Update.Count == 0)
                return;
            EngineLast.ExecuteInLateUpdate(() =>
            {
                UpdateLinkState(scan.Update);
                // A lesson that is not known yet can't be counted.
                if (scan.IsComplete)
                    UpdateCollectionCompletion(scan.Collection, scan.Update, tracking["collection_popup"]);
            });
        }
    }

    /// <summary>States only rise.</summary>
    public void UpdateLinkState(IReadOnlyDictionary<string, LessonData> update) => ContentState.Swap(visits =>
        update.Where(entry => visits.ContentVisitState.GetValueOrDefault(entry.Key) < entry.Value.completion)
            .Aggregate(visits, static (raised, entry) => raised with
            {
                ContentVisitState = raised.ContentVisitState.Assoc(entry.Key, entry.Value.completion),
            }));

    public void UpdateCollectionCompletion(
        string collection, IReadOnlyDictionary<string, LessonData> update, JsonNode collectionPopup)
    {
        if (collection.Length == 0)
            return;
        var isNew = false;
        ContentState.Swap(
            visits =>
            {
                var completed = visits.GetCompletedLessons(collection);
                isNew = visits.GetCollectionCompletionState(collection) != CompletionState.Completed
                    && update.Values.All(lesson => lesson.number < 1 || completed.Contains(lesson.number));
                return isNew ? visits.WithCollectionCompleted(collection) : visits;
            },
            () =>
            {
                if (isNew)
                    NotifyModuleCompleted(collection, collectionPopup);
            });
    }

    private void Visit(string url) => ContentState.Swap(
        visits => visits.GetContentVisitState(url) == Model.ContentState.Completed
            ? visits : visits.WithContentVisitState(url, Model.ContentState.Visited));

    private void NotifyModuleCompleted(string collection, JsonNode popup)
    {
        OnCollectionCompleted.Raise(collection);
        if (popup["continue_link"].AsText.Length == 0)
            return;
        OnModuleCompleted.Raise();
        OnShowModuleCompletedPopup.Raise(popup);
    }
}
