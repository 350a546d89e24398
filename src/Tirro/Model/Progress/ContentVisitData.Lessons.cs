using System.Globalization;

namespace Tirro.Model;

// The learning path: modules, here called collections, and their lessons, which have a number in each module.
public sealed partial record ContentVisitData
{
    public CompletionState GetCollectionCompletionState(string collection) =>
        CollectionsCompleted.GetValueOrDefault(collection);

    public ContentVisitData WithCollectionCompleted(string collection) =>
        this with { CollectionsCompleted = CollectionsCompleted.Assoc(collection, CompletionState.Completed) };

    public IReadOnlySet<int> GetCompletedLessons(string collection)
    {
        HashSet<int> lessons = [];
        foreach (var text in CollectionLessonsCompleted.GetValueOrDefault(collection, "").Split(','))
        {
            if (int.TryParse(text, CultureInfo.InvariantCulture, out var lesson))
                lessons.Add(lesson);
        }

        return lessons;
    }

    public bool HasLessonCompleted(string collection, int lesson) => GetCompletedLessons(collection).Contains(lesson);

    public int GetCompletedLessonsCountForCollection(string collection) => GetCompletedLessons(collection).Count;

    /// <summary>The number of the first lesson that isn't completed, or 0 if all are.</summary>
    /// <param name="lessons">The lessons in their order on the path; null if their numbers have that order.</param>
    public int GetNextNotCompletedForCollection(string collection, IEnumerable<int>? lessons = null)
    {
        var completed = GetCompletedLessons(collection);
        return (lessons ?? Enumerable.Range(1, completed.Count + 1)).FirstOrDefault(
            lesson => !completed.Contains(lesson));
    }

    /// <summary>Whether all lessons of a module are completed. It compares the sums of their numbers, so a completed
    /// lesson that was removed from the module makes up for one that was added.</summary>
    public bool HasModuleCompleted(string collection, int lessons) =>
        GetCompletedLessons(collection).Sum() >= lessons * (lessons + 1) / 2;

    /// <summary>Returns the numbers of a module's completed lessons with this one, joined by commas.</summary>
    public string AddLessonToCollectionString(string collection, int lesson) =>
        CollectionLessonsCompleted.TryGetValue(collection, out var lessons) ? $"{lessons},{lesson}" : $"{lesson}";

    public ContentVisitData WithCollectionLessonCompleted(string collection, int lesson) =>
        HasLessonCompleted(collection, lesson) ? this : this with
        {
            CollectionLessonsCompleted = CollectionLessonsCompleted.Assoc(
                collection, AddLessonToCollectionString(collection, lesson)),
            CollectionAnimate = true,
        };

    /// <summary>Marks a lesson as completed. A text that isn't a number counts as lesson 0, which no module
    /// has.</summary>
    public ContentVisitData WithCollectionLessonCompleted(string collection, string lesson) =>
        WithCollectionLessonCompleted(
            collection, int.TryParse(lesson, CultureInfo.InvariantCulture, out var number) ? number : 0);

    /// <summary>Marks the lesson in a URL as completed. Nothing changes if the URL has none.</summary>
    public ContentVisitData WithCollectionLessonCompleted(string url) =>
        GetUrlParams(url) is var query && query.TryGetValue("collection", out var collection)
        && query.TryGetValue("lesson_number", out var lesson)
            ? WithCollectionLessonCompleted(collection, lesson) : this;

    /// <summary>The parameters of a URL. If a name occurs several times, the first value is used.</summary>
    public static IReadOnlyDictionary<string, string> GetUrlParams(string url) => Url.Parse(url).GetQueryParameters()
        .GroupBy(static pair => pair.Name ?? "", static pair => pair.Value ?? "")
        .ToDictionary(static values => values.Key, static values => values.First());

    public ContentVisitData WithCollectionAnimated(bool doAnimate) => this with { CollectionAnimate = doAnimate };

    public ContentVisitData WithCollectionModuleSelected(string collection, int module) =>
        this with { CollectionModuleSelected = CollectionModuleSelected.Assoc(collection, module) };

    /// <summary>The number of the module in which the learner has done their last lesson on a path, or to which they
    /// have skipped since. 0 if they haven't begun the path.</summary>
    /// <param name="tuning">The learning path, "standard" or "baritone".</param>
    public int GetPlace(string tuning) => GetSelectedModuleForCollection("place_" + tuning);

    public ContentVisitData WithPlace(string tuning, int module) =>
        WithCollectionModuleSelected("place_" + tuning, module);

    /// <summary>The number of the furthest module to which the learner has skipped, or 0. All up to it stay
    /// open.</summary>
    public int GetSkip(string tuning) => GetFurthestModule("skip_" + tuning);

    /// <summary>Skips to a module, which becomes the learner's place.</summary>
    public ContentVisitData WithSkip(string tuning, int module) => WithPlace(tuning, module)
        .WithCollectionModuleSelected($"skip_{tuning}_{module}", module);

    /// <summary>The number of the furthest module in which the learner has done two lessons, or 0. Of the modules before
    /// it, they know those that they have skipped.</summary>
    public int GetKnown(string tuning) => GetFurthestModule("known_" + tuning);

    public ContentVisitData WithKnown(string tuning, int module) =>
        WithCollectionModuleSelected($"known_{tuning}_{module}", module);

    public int GetSelectedModuleForCollection(string collection) =>
        CollectionModuleSelected.GetValueOrDefault(collection);

    /// <summary>Returns the highest module whose key begins with a prefix. Each has a key of its own, so that none is lost
    /// if two computers without a network add one.</summary>
    private int GetFurthestModule(string prefix) => CollectionModuleSelected
        .Where(entry => entry.Key.StartsWith(prefix, StringComparison.Ordinal))
        .Select(static entry => entry.Value).DefaultIfEmpty().Max();
}
