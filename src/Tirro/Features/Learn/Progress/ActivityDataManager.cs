using Modules.Content.Music;
using Modules.Init;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learn;

/// <summary>Holds all lessons of the learning path, and finds lessons, modules and the learner's progress. In the data
/// a lesson is called a node, and a module a collection. The data are never changed but replaced as a whole, so that
/// other threads can read them.</summary>
public sealed partial class ActivityDataManager : SingletonBehaviour<ActivityDataManager>
{
    private const string CollectionKey = "collection";
    private const string ModuleNumberKey = "module_number";
    private const string LessonNumberKey = "lesson_number";

    public required IAssetProvider PageAssets { get; init; }

    public string JsonPath { get; init; } = "activity_nodes.json";

    /// <summary>Receives the lessons after each load.</summary>
    public IPracticeSessions? PracticeSessionsManager { get; init; }

    /// <summary>The lessons by URL. Null until they are loaded.</summary>
    public JsonNode? ActivityNodes { get; private set; }

    /// <summary>Completes when the lessons have been loaded for the first time.</summary>
    public Task DataLoaded { get; private set; } = Task.CompletedTask;

    public IMutableObservable<ContentVisitData> ContentVisitData => CoreModelLocator.CoreModel.ContentVisitDataCursor();

    /// <summary>The numbers of the modules that the learner knows; none until the lessons are loaded.</summary>
    public IReadOnlySet<int> LearnedModules => PracticeSessionsManager?.GetLearnedModules() ?? new HashSet<int>();

    private IEnumerable<JsonNode> Nodes => ActivityNodes?.Items ?? [];

    public Task ResetActivityData() => LoadActivityData();

    /// <summary>Returns the learner's path, see <see cref="GetPathName"/>.</summary>
    public string GetTuningType() =>
        GetPathName(CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);

    /// <summary>Returns the name of the path for a tuning: "baritone" or "standard".</summary>
    public static string GetPathName(TuningType tuning) => tuning == TuningType.Baritone ? "baritone" : "standard";

    /// <summary>Returns the lesson with a URL, or <see cref="JsonNode.Missing"/>.</summary>
    public JsonNode GetNodeWithKey(string key) => ActivityNodes?[key] ?? JsonNode.Missing;

    /// <summary>Returns a lesson by its number in a module. If there is none, the result is a node with the value
    /// <c>false</c>.</summary>
    public JsonNode GetNode(int number, string collection) =>
        Nodes.FirstOrDefault(node =>
            HasValue(node, LessonNumberKey, number) && HasValue(node, CollectionKey, collection)) ?? false;

    /// <summary>Returns a lesson by its number in a module, with its URL on the path. The URL is "" if there is no such
    /// lesson.</summary>
    public (string Url, JsonNode Node) FindLesson(int number, string collection)
    {
        foreach (var (url, node) in ActivityNodes?.Members ?? [])
        {
            if (HasValue(node, LessonNumberKey, number) && HasValue(node, CollectionKey, collection))
                return (url, node);
        }

        return ("", JsonNode.Missing);
    }

    /// <summary>Returns the number of the first lesson of a module that isn't completed, or 0 if all are.</summary>
    public int GetNextLesson(string collection) =>
        ContentVisitData.Value.GetNextNotCompletedForCollection(collection, LessonNumbersOf(collection));

    /// <summary>Returns the number of the next lesson in a module after this one, or 0 if it is the last.</summary>
    public int GetLessonAfter(int number, string collection) =>
        LessonNumbersOf(collection).SkipWhile(lesson => lesson != number).ElementAtOrDefault(1);

    /// <summary>Moves the learner's place to the module of a lesson that was opened on the path. The first lesson in a
    /// module that they know is only a look. Call it before a new lesson is recorded.</summary>
    public void FollowLearner(string module)
    {
        var tuning = GetTuningType();
        var number = GetCollectionNamesForLearningPath(tuning).ToList().IndexOf(module) + 1;
        var isFirst = ContentVisitData.Value.GetCompletedLessonsCountForCollection(module) == 0;
        if (number == 0 || !IsOpenedOnPath(module) || (isFirst && LearnedModules.Contains(number)))
            return;
        ContentVisitData.Swap(visits =>
            (isFirst ? visits : visits.WithKnown(tuning, number)).WithPlace(tuning, number));
    }

    /// <summary>Counts the lessons on the learner's path that aren't completed.</summary>
    public int CountUncompletedLessons() => GetCollectionNamesForLearningPath(GetTuningType())
        .Where(module => !IsModuleCompleted(module)).Sum(module =>
            GetCollectionLength(module) - ContentVisitData.Value.GetCompletedLessonsCountForCollection(module));

    public int GetCollectionLength(string collection) => Nodes.Count(node => HasValue(node, CollectionKey, collection));

    /// <summary>Whether a module is completed, even if its completion wasn't celebrated yet.</summary>
    public bool IsModuleCompleted(string collection) =>
        ContentVisitData.Value is var visits
            && visits.GetCollectionCompletionState(collection) == CompletionState.Completed
        || GetCollectionLength(collection) is var lessons and > 0 && visits.HasModuleCompleted(collection, lessons);

    public IReadOnlyList<string> GetCollectionNamesForLearningPath(string type) =>
        CollectionsOf(Nodes.Where(node => HasValue(node, "tuning_type", type)));

    /// <summary>Returns whether a module has any lessons, and not the lessons themselves.</summary>
    public JsonNode GetNodesForCollection(string collection) => GetCollectionLength(collection) > 0;

    /// <summary>Returns whether a path has any lessons, and not the lessons themselves.</summary>
    public JsonNode GetNodesForLearningPath(string type) => Nodes.Any(node => HasValue(node, "tuning_type", type));

    /// <summary>Returns the chords that are taught up to this module. A chord that is taught twice is listed
    /// twice.</summary>
    public IReadOnlyList<string> GetChordsForLearningPathAt(int progress) =>
        GetTaughtIn(Enumerable.Range(1, progress), "chords");

    public IReadOnlyList<string> GetLearnedChordsForLearningPathProgress() => GetTaughtIn(LearnedModules, "chords");

    public IReadOnlyList<string> GetLearnedStrumsForLearningPathProgress() =>
        GetTaughtIn(LearnedModules, "strum_patterns");

    /// <summary>Returns the strumming patterns that the learner knows or learns within the next modules.</summary>
    public IReadOnlyList<string> GetStrumsTaughtWithin(int nextModules)
    {
        var learned = LearnedModules;
        var next = Enumerable.Range(1, learned.Count + nextModules).Except(learned).Take(nextModules);
        return GetTaughtIn(learned.Concat(next), "strum_patterns");
    }

    /// <summary>Returns the songs for which the learner knows all chords.</summary>
    public async Task<IReadOnlyList<ISong>> GetSongWithUnlockedChordSet() =>
        GetSongsWithUnlockedChords(await ServiceManager.DependOn<IMusicContentService>(typeof(ActivityDataManager)));

    /// <summary>Returns the songs of this service for which the learner knows all chords, without hidden
    /// songs.</summary>
    public IReadOnlyList<ISong> GetSongsWithUnlockedChords(IMusicContentService music)
    {
        var learned = GetLearnedChordsForLearningPathProgress().ToHashSet();
        var hidden = CoreModelLocator.CoreModel.Value.MySongs.HiddenSongs.ToHashSet();
        return
        [
            .. (music.SongCatalog?.Songs ?? [])
                .Where(song => !hidden.Contains(song.Id)
                    && learned.IsSupersetOf(music.MusicAttributesForSong(song).Chords)),
        ];
    }

    /// <summary>Returns the URL of the module that a lesson belongs to. The home page leads there.</summary>
    public JsonNode GetContinueFromHomeRedirect(JsonNode node)
    {
        if (!node.Has("unit_number") || !node.Has(ModuleNumberKey))
            return "learn/";
        var (collection, module) = (node[CollectionKey].AsText, node[ModuleNumberKey].AsText);
        var page = collection.Contains("module_bar") ? "module_bar" : "module";
        return $"learn/{page}_{node["unit_number"].AsText}_{module}.json" +
            $"?day={module}&referral=home_page&collection={collection}";
    }

    /// <summary>Returns the lesson's link, with the lesson's position on the path as parameters.</summary>
    public JsonNode AddLinkQueryParameters(JsonNode node)
    {
        var link = Url.Parse(node["link"].AsText);
        foreach (var name in new[] { "show_settings", "navigate_back", LessonNumberKey, ModuleNumberKey })
        {
            if (node.Has(name))
                link.AddQueryParameter(name, node[name].AsText);
        }

        return link.ToString();
    }

    protected override void OnAwake()
    {
        DataLoaded = LoadActivityData();
        DataLoaded.LogErrors();
    }

    private async Task LoadActivityData()
    {
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        ActivityNodes = await PageAssets.Json(JsonPath);
        PracticeSessionsManager?.LoadPracticeSessionData(ActivityNodes);
    }

    /// <summary>Whether the current lesson was opened from its module's page, and that page not as a course.</summary>
    private static bool IsOpenedOnPath(string module) =>
        RouterSingleton.PreviousUrl is { } page && page.Split('?')[0] == $"learn/{module}.json"
        // The home page leads to the path, even if the Learn page was left at the courses.
        && (page.Contains("referral=home_page")
            || LearnPageTuningTypeSwitcher.Instrument.Value.LearnPageState == LearnPageState.Learn);

    /// <summary>Returns the chords or patterns that these modules of the learner's path teach, in the order of the
    /// path.</summary>
    private IReadOnlyList<string> GetTaughtIn(IEnumerable<int> modules, string key)
    {
        var (tuning, numbers) = (GetTuningType(), modules.ToHashSet());
        return
        [
            .. Nodes.Where(node => node.Has(ModuleNumberKey) && node.Has(key) && HasValue(node, "tuning_type", tuning)
                && numbers.Contains(node[ModuleNumberKey].AsInt)).Select(node => node[key].AsText),
        ];
    }

    /// <summary>Returns the numbers of a module's lessons, in the order in which they are taught.</summary>
    private IEnumerable<int> LessonNumbersOf(string collection) =>
        Nodes.Where(node => HasValue(node, CollectionKey, collection))
            .Select(static node => node[LessonNumberKey].AsInt);

    private static IReadOnlyList<string> CollectionsOf(IEnumerable<JsonNode> nodes) =>
        [.. nodes.Select(static node => node[CollectionKey].AsText).Distinct()];

    private static bool HasValue(JsonNode node, string key, string text) =>
        node[key] is { Kind: JsonKind.Text } value && value.AsText == text;

    private static bool HasValue(JsonNode node, string key, int number) =>
        node[key] is { Kind: JsonKind.Number } value && value.AsDouble == number;
}
