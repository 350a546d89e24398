using System.Globalization;
using Modules.Content.Music;
using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Everything that the learner could practise, with the module from which on it may be drawn.</summary>
internal sealed class PracticePool
{
    private const int MaxTasks = 4;

    /// <summary>Tempo exercises are made of what the learner knows, so they come as soon as there is any
    /// practice.</summary>
    private const string FirstUnlockLevel = "3";

    private static readonly string[] ProgressionCategories =
        ["progression_chords", "progression_skill", "progression_routine", "progression_songs"];

    private readonly List<PracticeSessionTask> _tasks = [];

    public PracticePool(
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

    /// <summary>One that names no title, module or link can't be practised.</summary>
    public void LoadPracticeSessionTask(JsonNode node)
    {
        if (node.Has("title") && node.Has("card_type") && node.Has("module_number") && node.Has("link"))
        {
            _tasks.Add(new(
                node["title"].AsText, node["subtitle"].AsText, node["card_type"].AsText, node["module_number"].AsText,
                node["link"].AsText));
        }
    }

    /// <summary>An exercise for each pattern, with all chords that the learner knows.</summary>
    public void LoadTempoTrainerTasks(ActivityDataManager path)
    {
        var chords = string.Join(',', path.GetLearnedChordsForLearningPathProgress());
        foreach (var pattern in path.GetLearnedStrumsForLearningPathProgress())
        {
            _tasks.Add(new("Tempo trainer", "", "skill_tempotrainer", FirstUnlockLevel,
                $"practice/tempotrainer/{pattern}?bpm=80&lesson=tempo_trainer&chords={chords}"));
        }
    }

    /// <summary>One that is a lesson comes with its module, which also teaches how it is strummed.</summary>
    /// <param name="lessons">The modules by what their lessons lead to.</param>
    public void LoadPracticeSessionSongs(IEnumerable<ISong> songs, ILookup<string, string> lessons)
    {
        foreach (var song in songs)
        {
            var link = ActivityAddress.PlayerOf(song.Id);
            _tasks.Add(new(song.Title, song.Artist, "play", lessons[link].FirstOrDefault(FirstUnlockLevel), link));
        }
    }

    /// <summary>How many kinds there are to draw from.</summary>
    public int GetPracticeSessionTaskTypeAmount(int progress) =>
        Unlocked(progress).DistinctBy(static task => task.cardType).Count();

    /// <summary>One of each kind, as many kinds as there is room for.</summary>
    public List<PracticeSessionTask> Draw(int progress)
    {
        var left = Unlocked(progress).ToList();
        List<PracticeSessionTask> drawn = [];
        for (var count = Math.Min(MaxTasks, GetPracticeSessionTaskTypeAmount(progress)); drawn.Count < count;)
        {
            var task = GetRandomPracticeSessionTask(left);
            drawn.Add(task);
            left.RemoveAll(other => other.cardType == task.cardType);
        }

        return drawn;
    }

    private static PracticeSessionTask GetRandomPracticeSessionTask(List<PracticeSessionTask> tasks) =>
        tasks[Stage.Running.Random.NextInt(0, tasks.Count)];

    private static bool IsPractice(JsonNode node, PracticeSessionRules rules)
    {
        var (type, link) = (node["card_type"].AsText, node["link"].AsText);
        return rules.IncludedNodes.Contains(type) || ProgressionCategories.Contains(type)
            && !link.Contains("video/") && !link.Contains("play/") && !link.Contains("tune/");
    }

    private IEnumerable<PracticeSessionTask> Unlocked(int progress) =>
        _tasks.Where(task => int.Parse(task.unlockedAt, CultureInfo.InvariantCulture) <= progress);
}
