using System.Globalization;
using Modules.Content.Music;
using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Everything that the learner could practise, with the module from which on it may be drawn.</summary>
internal sealed class PracticePool
{
    private const int MostTasks = 4;

    /// <summary>Songs and tempo exercises are made of what the learner knows, so they come as soon as there is any
    /// practice.</summary>
    private const string FromTheStart = "3";

    private static readonly string[] ProgressionCategories =
        ["progression_chords", "progression_skill", "progression_routine", "progression_songs"];

    private readonly List<PracticeSessionTask> _tasks;

    public PracticePool(
        JsonNode activities, PracticeSessionRules rules, ActivityDataManager? path, IMusicContentService? music)
    {
        var tuning = path?.GetTuningType();
        _tasks =
        [
            .. activities.Items.Where(node => node["tuning_type"].AsText == tuning && IsPractice(node, rules))
                .Select(static node => new PracticeSessionTask(
                    node["title"].AsText, node["subtitle"].AsText, node["card_type"].AsText,
                    node["module_number"].AsText, node["link"].AsText)),
        ];
        if (path is null)
            return;
        var chords = string.Join(',', path.GetLearnedChordsForLearningPathProgress());
        foreach (var pattern in path.GetLearnedStrumsForLearningPathProgress())
            _tasks.Add(new("Tempo Trainer", "", "skill_tempotrainer", FromTheStart,
                $"practice/tempotrainer/{pattern}?bpm=80&lesson=tempo_trainer&chords={chords}"));
        foreach (var song in music is null ? [] : path.GetSongsWithUnlockedChords(music))
            _tasks.Add(new(song.Title, song.Artist, "play", FromTheStart, $"karaoke/{song.Id}/player/"));
    }

    public IReadOnlyList<PracticeSessionTask> Tasks => _tasks;

    /// <summary>One of each kind, as many kinds as there is room for.</summary>
    public List<PracticeSessionTask> Draw(int progress)
    {
        var dice = Stage.Running.Dice;
        var left = _tasks.Where(task => int.Parse(task.unlockedAt, CultureInfo.InvariantCulture) <= progress).ToList();
        List<PracticeSessionTask> drawn = [];
        while (drawn.Count < MostTasks && left.Count > 0)
        {
            var task = left[dice.Whole(0, left.Count)];
            drawn.Add(task);
            left.RemoveAll(other => other.cardType == task.cardType);
        }

        return drawn;
    }

    private static bool IsPractice(JsonNode node, PracticeSessionRules rules)
    {
        if (!node.Has("title") || !node.Has("module_number") || !node.Has("link"))
            return false;
        var (type, link) = (node["card_type"].AsText, node["link"].AsText);
        return rules.IncludedNodes.Contains(type) || ProgressionCategories.Contains(type)
            && !link.Contains("video/") && !link.Contains("play/") && !link.Contains("tune/");
    }
}
