using Tirro.Learn;
using Tirro.Model;
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>Builds the links that lead from the challenge to pages where the learner can make progress.</summary>
internal static class ChallengeShortcuts
{
    private const int MaxLatestChords = 3;
    private const int ChordSequenceLength = 6;

    private static readonly Dictionary<ShortcutType, (string Icon, string Title, string Address)> Targets = new()
    {
        [ShortcutType.SongsLibrary] = ("songs", "Choose a song", "play/"),
        // Only a suffix: it is added to a link to the songs with the learner's chords.
        [ShortcutType.SongCollection] = ("sparkle", "Play a featured song", "&tag=singalong"),
        [ShortcutType.Tuner] = ("tuner", "Tune your ukulele", "tune/"),
        [ShortcutType.Quiz] = ("quiz", "Take a chord quiz", "practice/chordquiz/m1?chords=C,Am,F&randomized_quiz=true"),
        // Only a prefix: the chords that the learner has learned last are added.
        [ShortcutType.ChordPracticeCollection] = ("chord-grid", "Practise chords", "practice/chord/m1?chords="),
        [ShortcutType.StrummingPracticeCollection] =
            ("strumming-hand", "Practise strumming", "learn/strum_patterns.json"),
        [ShortcutType.LearningPath] = ("learn", "Go on with your lessons", PathProgress.WholePathUrl),
        [ShortcutType.Jam] = ("jam", "Jam with a band", "practice/jam/"),
        [ShortcutType.TodaysPractice] = ("practice", "Choose what to practise", "practicepage/"),
    };

    /// <summary>Builds three links for the day's objectives.</summary>
    public static IEnumerable<SceneObject> SetupShortcuts(
        IEnumerable<DailyChallengeObjective> objectives, DailyChallengeSceneData page) =>
        from type in DailyChallengeTemplateConfig.GetShortcutTypesForChallengeTypes(
            [.. objectives.Select(static objective => objective.Type)])
        let target = Targets[type]
        select Rows.Link(target.Icon, target.Title, () =>
        {
            DailyChallengeManager.Instance?.OnShortcutUsed.Raise($"{type}");
            RouterSingleton.PushUrl(type switch
            {
                ShortcutType.ChordPracticeCollection => target.Address + GetLatestChords(),
                ShortcutType.SongCollection =>
                    ChordCollectionRenderer.LinkToSongsWith(GetLearnedChords()) + target.Address,
                _ => target.Address,
            });
            if (type == ShortcutType.TodaysPractice)
                page.OnPracticeShortcutUsed.Raise(1);
        });

    /// <summary>The chords that the learner has learned, or C, the first chord of every path.</summary>
    private static IEnumerable<string> GetLearnedChords() =>
        ActivityDataManager.Instance?.GetLearnedChordsForLearningPathProgress().Distinct().DefaultIfEmpty("C") ?? ["C"];

    /// <summary>Returns the chords learned last, separated by commas and repeated in turn.</summary>
    private static string GetLatestChords()
    {
        var latest = GetLearnedChords().TakeLast(MaxLatestChords).ToArray();
        return string.Join(',', Enumerable.Range(0, ChordSequenceLength).Select(i => latest[i % latest.Length]));
    }
}
