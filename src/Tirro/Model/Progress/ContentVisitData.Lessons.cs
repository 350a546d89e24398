using System.Globalization;

namespace Tirro.Model;

/// <summary>The learning path: modules, which the record calls collections, and their lessons by number.</summary>
public sealed partial record ContentVisitData
{
    public CompletionState GetCollectionCompletionState(string collection) =>
        CollectionsCompleted.GetValueOrDefault(collection);

    public ContentVisitData WithCollectionCompleted(string collection) =>
        this with { CollectionsCompleted = CollectionsCompleted.Assoc(collection, CompletionState.Completed) };

    public IReadOnlySet<int> GetCompletedLessons(string collection)
    {
        HashSet<int> lessons = [];
        foreach (var piece in CollectionLessonsCompleted.GetValueOrDefault(collection, "").Split(','))
        {
            if (int.TryParse(piece, CultureInfo.InvariantCulture, out var lesson))
                lessons.Add(lesson);
        }

        return lessons;
    }

    public bool HasLessonCompleted(string collection, int lesson) => GetCompletedLessons(collection).Contains(lesson);

    public int GetCompletedLessonsCountForCollection(string collection) => GetCompletedLessons(collection).Count;

    /// <summary>The first that is not done, and 0 if all are.</summary>
    /// <param name="lessons">In their order on the path. Otherwise they follow one another by their numbers.</param>
    public int GetNextNotCompletedForCollection(string collection, IEnumerable<int>? lessons = null)
    {
        var completed = GetCompletedLessons(collection);
        return (lessons ?? Enumerable.Range(1, completed.Count + 1)).FirstOrDefault(
            lesson => !completed.Contains(lesson));
    }

    /// <summary>Tells by the sum of the numbers, so that a lesson which has left the module may stand for one that came
    /// later.</summary>
    public bool HasModuleCompleted(string collection, int lessons) =>
        GetCompletedLessons(collection).Sum() >= lessons * (lessons + 1) / 2;

    public string AddLessonToCollectionString(string collection, int lesson) =>
        CollectionLessonsCompleted.TryGetValue(collection, out var lessons) ? $"{lessons},{lesson}" : $"{lesson}";

    public ContentVisitData WithCollectionLessonCompleted(string collection, int lesson) =>
        HasLessonCompleted(collection, lesson) ? this : this with
        {
            CollectionLessonsCompleted = CollectionLessonsCompleted.Assoc(
                collection, AddLessonToCollectionString(collection, lesson)),
            CollectionAnimate = true,
        };

    /// <summary>What is no number counts as lesson 0, which no module has.</summary>
    public ContentVisitData WithCollectionLessonCompleted(string collection, string lesson) =>
        WithCollectionLessonCompleted(
            collection, int.TryParse(lesson, CultureInfo.InvariantCulture, out var number) ? number : 0);

    /// <summary>The lesson that an address tells, if it tells one.</summary>
    public ContentVisitData WithCollectionLessonCompleted(string url) =>
        GetUrlParams(url) is var query && query.TryGetValue("collection", out var collection)
        && query.TryGetValue("lesson_number", out var lesson)
            ? WithCollectionLessonCompleted(collection, lesson) : this;

    /// <summary>The first value of each name in the query.</summary>
    public static IReadOnlyDictionary<string, string> GetUrlParams(string url) => Url.Parse(url).GetQueryParameters()
        .GroupBy(static pair => pair.Name ?? "", static pair => pair.Value ?? "")
        .ToDictionary(static values => values.Key, static values => values.First());

    public ContentVisitData WithCollectionAnimated(bool doAnimate) => this with { CollectionAnimate = doAnimate };

    public ContentVisitData WithCollectionModuleSelected(string collection, int sel) =>
        this with { CollectionModuleSelected = CollectionModuleSelected.Assoc(collection, sel) };

    /// <summary>The module that the learner begins with. Kept beside the modules that the paths are on.</summary>
    /// <param name="tuning">That of the path.</param>
    public int GetFirstModule(string tuning) =>
        Math.Max(1 + GetSkippedModules(tuning), GetSelectedModuleForCollection("entry_" + tuning));

    /// <summary>How many the learner knows already by their own word.</summary>
    public int GetSkippedModules(string tuning) => Math.Max(1, GetSelectedModuleForCollection("first_" + tuning)) - 1;

    public ContentVisitData WithFirstModule(string tuning, int module) =>
        WithCollectionModuleSelected("first_" + tuning, module);

    /// <summary>Who comes from another instrument begins further on, too, but has other shapes in their fingers: what
    /// was taught before has still to be learned.</summary>
    public ContentVisitData WithEntry(string tuning, int module) =>
        WithCollectionModuleSelected("entry_" + tuning, module);

    public int GetSelectedModuleForCollection(string collection) =>
        CollectionModuleSelected.GetValueOrDefault(collection);
}
