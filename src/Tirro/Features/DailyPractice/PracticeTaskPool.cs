using System.Globalization;
using Modules.Content.Music;
using Tirro.Learn;
using Tirro.Model;

namespace Tirro.DailyPractice;

/// <summary>All tasks that can be chosen for the learner, each with the number of the module that unlocks it.</summary>
internal sealed class PracticeTaskPool
{
    private const int MaxTasks = 4;

    /// <summary>The number of modules after which there is a daily practice. Tempo exercises are unlocked then, because
    /// they only use what the learner knows.</summary>
    private const string FirstUnlockLevel = "3";

    private static readonly string[] ProgressionCategories =
        ["progression_chords", "progression_skill", "progression_routine", "progression_songs"];

    private readonly List<PracticeSessionTask> _tasks = [];

    /// <summary>The tasks that belong to no module. The number of modules that the learner knows unlocks them, whichever
    /// these are.</summary>
    private readonly HashSet<PracticeSessionTask> _tasksOfNoModule = [];

    public PracticeTaskPool(
        JsonNode activities, PracticeSessionRules rules, ActivityDataManager? path, IMusicContentService? music)
    {
        var tuning = path?.GetTuningType();
        foreach (var node in activities.Items)
        {
            if (node["tuning_type"].AsText == tuning && IsPractice(node, rules))
                LoadPracticeSessionTask(node);
        }

        if (path is null)
            return;
        LoadTempoTrainerTasks(path);
        if (music is not null)
        {
            LoadPracticeSessionSongs(path.GetSongsWithUnlockedChords(music), activities.Items
                .Where(node => node["tuning_type"].AsText == tuning)
                .ToLookup(static node => node["link"].AsText, static node => node["module_number"].AsText));
        }
    }

    public IReadOnlyList<PracticeSessionTask> Tasks => _tasks;

    /// <summary>Adds the task of a lesson, unless it lacks a title, a card type, a module or a link.</summary>
    public void LoadPracticeSessionTask(JsonNode node)
    {
        if (node.Has("title") && node.Has("card_type") && node.Has("module_number") && node.Has("link"))
        {
            _tasks.Add(new(
                node["title"].AsText, node["subtitle"].AsText, node["card_type"].AsText, node["module_number"].AsText,
                node["link"].AsText));
        }
    }

    /// <summary>Adds a tempo exercise for each strumming pattern that the learner knows, with all chords that they
    /// know.</summary>
    public void LoadTempoTrainerTasks(ActivityDataManager path)
    {
        var chords = string.Join(',', path.GetLearnedChordsForLearningPathProgress().Distinct());
        foreach (var pattern in path.GetLearnedStrumsForLearningPathProgress())
        {
            AddTaskOfNoModule(new("Tempo trainer", "", "skill_tempotrainer", FirstUnlockLevel,
                $"practice/tempotrainer/{pattern}?bpm=80&lesson=tempo_trainer&chords={chords}"));
        }
    }

    /// <summary>Adds songs. A song that is also a lesson is unlocked by the module of that lesson, which teaches its
    /// strumming too.</summary>
    /// <param name="lessons">The modules by the links of their lessons.</param>
    public void LoadPracticeSessionSongs(IEnumerable<ISong> songs, ILookup<string, string> lessons)
    {
        foreach (var song in songs)
        {
            var link = ActivityUrl.GetPlayerUrl(song.Id);
            if (lessons[link].FirstOrDefault() is { } module)
                _tasks.Add(new(song.Title, song.Artist, "play", module, link));
            else
                AddTaskOfNoModule(new(song.Title, song.Artist, "play", FirstUnlockLevel, link));
        }
    }

    /// <summary>Returns the number of different kinds of tasks that these modules unlock.</summary>
    public int GetPracticeSessionTaskTypeAmount(IReadOnlySet<int> modules) =>
        FindUnlocked(modules).DistinctBy(static task => task.cardType).Count();

    /// <summary>Chooses a random unlocked task of each kind, up to the maximum.</summary>
    /// <param name="modules">The numbers of the modules that the learner knows.</param>
    /// <param name="lastTasks">The tasks of the last session. They aren't chosen again if there are others of their
    /// kind.</param>
    public List<PracticeSessionTask> ChooseTasks(
        IReadOnlySet<int> modules, IReadOnlyList<PracticeSessionTask> lastTasks)
    {
        var unlocked = FindUnlocked(modules).ToArray();
        var kindsWithOthers = unlocked.Where(IsOther).Select(static task => task.cardType).ToHashSet();
        var remaining = unlocked.Where(task => IsOther(task) || !kindsWithOthers.Contains(task.cardType)).ToList();
        List<PracticeSessionTask> chosen = [];
        for (var count = Math.Min(MaxTasks, GetPracticeSessionTaskTypeAmount(modules)); chosen.Count < count;)
        {
            var task = GetRandomPracticeSessionTask(remaining);
            chosen.Add(task);
            remaining.RemoveAll(other => other.cardType == task.cardType);
        }

        return chosen;

        bool IsOther(PracticeSessionTask task) => lastTasks.All(last => last.link != task.link);
    }

    private static PracticeSessionTask GetRandomPracticeSessionTask(List<PracticeSessionTask> tasks) =>
        tasks[Stage.Running.Random.NextInt(0, tasks.Count)];

    /// <summary>Whether a lesson is an exercise that can be repeated. Videos, songs and tuning can't.</summary>
    private static bool IsPractice(JsonNode node, PracticeSessionRules rules)
    {
        var (type, link) = (node["card_type"].AsText, node["link"].AsText);
        return rules.IncludedNodes.Contains(type) || ProgressionCategories.Contains(type)
            && !link.Contains("video/") && !link.Contains("play/") && !link.Contains("tune/");
    }

    private void AddTaskOfNoModule(PracticeSessionTask task)
    {
        _tasks.Add(task);
        _tasksOfNoModule.Add(task);
    }

    private IEnumerable<PracticeSessionTask> FindUnlocked(IReadOnlySet<int> modules) => _tasks.Where(task =>
    {
        var level = int.Parse(task.unlockedAt, CultureInfo.InvariantCulture);
        return _tasksOfNoModule.Contains(task) ? level <= modules.Count : modules.Contains(level);
    });
}
