using Tirro.Learning;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>The ways from a task to where it is done.</summary>
internal static class ChallengeShortcuts
{
    private static readonly Dictionary<ShortcutType, (string Icon, string Title, string Address)> Ways = new()
    {
        [ShortcutType.SongsLibrary] = ("songs", "Choose a song", "play/"),
        [ShortcutType.SongCollection] = ("sparkle", "Try a new song", "play/play_new.json?tag=New&m=minimized"),
        [ShortcutType.Tuner] = ("tuner", "Tune your ukulele", "tune/"),
        [ShortcutType.Quiz] = ("quiz", "Take a chord quiz", "practice/chordquiz/m1?chords=C,Am,F&randomized_quiz=true"),
        [ShortcutType.ChordPracticeCollection] = ("chord-grid", "Practise chords", "practice/chord/m1?chords=C,Am,F"),
        [ShortcutType.StrummingPracticeCollection] =
            ("strumming-hand", "Practise strumming", "learn/strum_patterns.json"),
        [ShortcutType.LearningPath] = ("learn", "Go on with your lessons", "learn/?whole_path=true"),
        [ShortcutType.Jam] = ("jam", "Jam with a band", "practice/jam/"),
        [ShortcutType.TodaysPractice] = ("practice", "See today's practice", "practicepage/"),
    };

    /// <summary>Three, whatever the day asks for.</summary>
    public static IEnumerable<SceneObject> SetupShortcuts(
        IEnumerable<DailyChallengeObjective> objectives, DailyChallengeSceneData page) =>
        from type in DailyChallengeTemplateConfig.GetShortcutTypesForChallengeTypes(
            [.. objectives.Select(static objective => objective.Type)])
        let way = Ways[type]
        select Rows.Leading(way.Icon, way.Title, () =>
        {
            DailyChallengeManager.Instance?.OnShortcutUsed.Raise($"{type}");
            RouterSingleton.PushUrl(way.Address);
            if (type == ShortcutType.TodaysPractice)
                page.OnPracticeShortcutUsed.Raise(1);
        });
}
