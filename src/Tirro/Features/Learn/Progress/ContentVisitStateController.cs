using Tirro.Model;

namespace Tirro.Learn;

/// <summary>Records which lessons and pages the learner has opened and completed, and raises events for completed
/// lessons and modules.</summary>
public sealed class ContentVisitStateController : SingletonBehaviour<ContentVisitStateController>
{
    /// <summary>Raised with the name of a completed module.</summary>
    public SceneEvent<string> OnCollectionCompleted { get; } = new();

    /// <summary>Raised with the URL of a completed lesson.</summary>
    public SceneEvent<string> OnContentCompleted { get; } = new();

    /// <summary>Raised with the index of a completed task of today's practice.</summary>
    public SceneEvent<int> OnPracticeSessionTaskCompleted { get; } = new();

    /// <summary>Raised for a completed module, unless it is the last one.</summary>
    public SceneEvent OnModuleCompleted { get; } = new();

    /// <summary>Raised with the content of the popup for a completed module.</summary>
    public SceneEvent<JsonNode> OnShowModuleCompletedPopup { get; } = new();

    public IMutableObservable<ContentVisitData> ContentState => CoreModelLocator.CoreModel.ContentVisitDataCursor();

    /// <summary>Records a visit to a lesson or practice. The page behind a lesson, such as a song, is recorded as well,
    /// so that other lists show the visit, too.</summary>
    public void OnNavigateToUrl(string url)
    {
        if (!ActivityUrl.Parse(url).IsRecorded)
            return;
        Visit(url);
        var lesson = ActivityDataManager.Instance?.GetNodeWithKey(Url.Parse(url).Path.TrimEnd('/'));
        if (lesson?["link"].AsText is { Length: > 0 } link)
            Visit(link);
    }

    public void OnCompleteContent(string url)
    {
        ContentState.Swap(visits => visits.WithContentVisitState(url, Model.ContentState.Completed));
        var address = ActivityUrl.Parse(url);
        if (address.PracticeTaskIndex is { } task && address.IsPracticeOf(
            CoreModelLocator.CoreModel.Value.PracticeSessionData.CurrentPracticeSession.Timestamp))
        {
            OnPracticeSessionTaskCompleted.Raise(task);
        }

        if (!address.IsLesson)
            return;
        if (address.Collection is { } module)
        {
            if (!ContentState.Value.HasLessonCompleted(module, address.LessonNumber))
                ActivityDataManager.Instance?.FollowLearner(module);
            ContentState.Swap(visits => visits.WithCollectionLessonCompleted(url));
        }

        OnContentCompleted.Raise(url);
    }

    /// <summary>Marks the lessons of a page as available, and checks whether its module is completed. Don't change the
    /// page's JSON afterwards, since another thread reads it.</summary>
    public void ScanContent(JsonNode content)
    {
        var tracking = content["content_tracking"];
        if (tracking.Kind != JsonKind.Object)
            return;
        ScanAsync().LogErrors();

        async Task ScanAsync()
        {
            var lessons = ActivityDataManager.Instance;
            // The scan continues on the main thread, or never if the program has ended meanwhile.
            var scan = await Task.Run(() => ContentScan.Of(content, key => lessons?.GetNodeWithKey(key)));
            if (scan.Lessons.Count == 0)
                return;
            EngineLast.ExecuteInLateUpdate(() =>
            {
                UpdateLinkState(scan.Lessons);
                // If a lesson wasn't found, it is unknown whether the module is completed.
                if (scan.IsComplete)
                    UpdateCollectionCompletion(scan.Collection, scan.Lessons, tracking["collection_popup"]);
            });
        }
    }

    /// <summary>Raises the states of lessons. A lesson that has already got further keeps its state.</summary>
    public void UpdateLinkState(IReadOnlyDictionary<string, LessonData> update) => ContentState.Swap(visits =>
        update.Where(entry => visits.ContentVisitState.GetValueOrDefault(entry.Key) < entry.Value.completion)
            .Aggregate(visits, static (raised, entry) => raised with
            {
                ContentVisitState = raised.ContentVisitState.Assoc(entry.Key, entry.Value.completion),
            }));

    /// <summary>Records that a module is completed and announces that, if the learner has now completed all of these
    /// lessons.</summary>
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
