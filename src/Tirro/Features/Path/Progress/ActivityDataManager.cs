using Modules.Audio.Tuner;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Knows every lesson of the learning path, and answers what the pages ask about it. The document is never
/// changed, so that other threads may read it; another one takes its place as a whole.</summary>
public sealed partial class ActivityDataManager : SingletonBehaviour<ActivityDataManager>
{
    private const string Collection = "collection";
    private const string Module = "module_number";
    private const string Lesson = "lesson_number";

    public required IAssetProvider PageAssets { get; init; }

    public string JsonPath { get; init; } = "activity_nodes.json";

    /// <summary>Gets the document each time that it was loaded.</summary>
    public IPracticeSessions? PracticeSessionsManager { get; init; }

    /// <summary>None until it has been loaded.</summary>
    public JsonNode? ActivityNodes { get; private set; }

    /// <summary>Ends with the first load.</summary>
    public Task DataLoaded { get; private set; } = Task.CompletedTask;

    public IMutableObservable<ContentVisitData> ContentVisitData => CoreModelLocator.CoreModel.ContentVisitDataCursor();

    private IEnumerable<JsonNode> Nodes => ActivityNodes?.Items ?? [];

    public Task ResetActivityData() => LoadActivityData();

    public string GetTuningType() => PathOf(CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);

    public static string PathOf(TuningType tuning) => tuning == TuningType.Baritone ? "baritone" : "standard";

    /// <summary><see cref="JsonNode.Missing"/> if there is none.</summary>
    public JsonNode GetNodeWithKey(string key) => ActivityNodes?[key] ?? JsonNode.Missing;

    /// <summary>`false` if there is none.</summary>
    public JsonNode GetNode(int number, string collection) =>
        Nodes.FirstOrDefault(node => Is(node, Lesson, number) && Is(node, Collection, collection)) ?? false;

    /// <summary>With the address that the lesson has on the path, or "" if there is none.</summary>
    public (string Address, JsonNode Node) FindLesson(int number, string collection)
    {
        foreach (var (address, node) in ActivityNodes?.Members ?? [])
        {
            if (Is(node, Lesson, number) && Is(node, Collection, collection))
                return (address, node);
        }

        return ("", JsonNode.Missing);
    }

    /// <summary>The one that the learner goes on with, by its number. 0 once all are done.</summary>
    public int GetNextLesson(string collection) =>
        ContentVisitData.Value.GetNextNotCompletedForCollection(collection, NumbersOf(collection));

    /// <summary>The one that is taught after another, by its number, or 0.</summary>
    public int GetLessonAfter(int number, string collection) =>
        NumbersOf(collection).SkipWhile(lesson => lesson != number).ElementAtOrDefault(1);

    /// <summary>So many are left on the learner's path.</summary>
    public int CountOpenLessons() => GetCollectionNamesForLearningPath(GetTuningType())
        .Where(module => !IsDone(module)).Sum(module =>
            GetCollectionLength(module) - ContentVisitData.Value.GetCompletedLessonsCountForCollection(module));

    public int GetCollectionLength(string collection) => Nodes.Count(node => Is(node, Collection, collection));

    /// <summary>Whether or not it has been celebrated.</summary>
    public bool IsDone(string collection) =>
        ContentVisitData.Value is var visits
            && visits.GetCollectionCompletionState(collection) == CompletionState.Completed
        || GetCollectionLength(collection) is var lessons and > 0 && visits.HasModuleCompleted(collection, lessons);

    public IReadOnlyList<string> GetCollectionNamesForLearningPath(string type) =>
        CollectionsOf(Nodes.Where(node => Is(node, "tuning_type", type)));

    public JsonNode GetNodesForCollection(string collection) => GetCollectionLength(collection) > 0;

    public JsonNode GetNodesForLearningPath(string type) => Nodes.Any(node => Is(node, "tuning_type", type));

    /// <summary>A chord that is taught twice is there twice.</summary>
    public IReadOnlyList<string> GetChordsForLearningPathAt(int progress) => GetTaughtBefore(progress, "chords");

    public IReadOnlyList<string> GetLearnedChordsForLearningPathProgress() => GetTaughtBefore(Progress, "chords");

    public IReadOnlyList<string> GetLearnedStrumsForLearningPathProgress() => GetTaughtBefore(Progress, "strum_patterns");

    /// <summary>Songs of which the learner knows every chord.</summary>
    public async Task<IReadOnlyList<ISong>> GetSongWithUnlockedChordSet() =>
        GetSongsWithUnlockedChords(await ServiceManager.DependOn<IMusicContentService>(typeof(ActivityDataManager)));

    public IReadOnlyList<ISong> GetSongsWithUnlockedChords(IMusicContentService music)
    {
        var known = GetLearnedChordsForLearningPathProgress().ToHashSet();
        return
        [
            .. (music.SongCatalog?.Songs ?? [])
                .Where(song => known.IsSupersetOf(music.MusicAttributesForSong(song).Chords)),
        ];
    }

    /// <summary>Where the home page goes on with the module of a lesson.</summary>
    public JsonNode GetContinueFromHomeRedirect(JsonNode node)
    {
        if (!node.Has("unit_number") || !node.Has(Module))
            return "learn/";
        var (collection, module) = (node[Collection].AsText, node[Module].AsText);
        var page = collection.Contains("module_bar") ? "module_bar" : "module";
        return $"learn/{page}_{node["unit_number"].AsText}_{module}.json" +
            $"?day={module}&referral=home_page&collection={collection}";
    }

    public JsonNode AddLinkQueryParameters(JsonNode node)
    {
        var link = Url.Parse(node["link"].AsText);
        foreach (var name in new[] { "show_settings", "navigate_back", Lesson, Module })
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

    private int Progress => PracticeSessionsManager?.GetProgressionAmountForLearningPath(ContentVisitData.Value) ?? 0;

    private async Task LoadActivityData()
    {
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        ActivityNodes = await PageAssets.Json(JsonPath);
        PracticeSessionsManager?.LoadPracticeSessionData(ActivityNodes);
    }

    private IReadOnlyList<string> GetTaughtBefore(int progress, string key)
    {
        var tuning = GetTuningType();
        return
        [
            .. Nodes.Where(node => node.Has(Module) && node.Has(key) && Is(node, "tuning_type", tuning)
                && node[Module].AsInt <= progress).Select(node => node[key].AsText),
        ];
    }

    /// <summary>In the order in which they are taught.</summary>
    private IEnumerable<int> NumbersOf(string collection) =>
        Nodes.Where(node => Is(node, Collection, collection)).Select(static node => node[Lesson].AsInt);

    private static IReadOnlyList<string> CollectionsOf(IEnumerable<JsonNode> nodes) =>
        [.. nodes.Select(static node => node[Collection].AsText).Distinct()];

    private static bool Is(JsonNode node, string key, string text) =>
        node[key] is { Kind: JsonKind.Text } value && value.AsText == text;

    private static bool Is(JsonNode node, string key, int number) =>
        node[key] is { Kind: JsonKind.Number } value && value.AsDouble == number;
}
