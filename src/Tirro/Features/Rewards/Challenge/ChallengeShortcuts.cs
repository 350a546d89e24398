/*
 * Turns the open objectives of a challenge into rows that lead to where they can be done. For maps
 * each objective to a ShortcutType, drops types that have no entry in Ways, and groups the rest by
 * address, so two tasks done in one place share a row.
 */
using Tirro.Learning;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Rewards;

/// The ways from a task to where it is done.
internal static class ChallengeShortcuts
{
    /// <summary>
    /// SongsLibrary and SongCollection both lead to "play/", so together they give one row, with
    /// the title of whichever comes first among the objectives.
    /// </summary>
    private static readonly Dictionary<ShortcutType, (string Icon, string Title, string Address)> Ways = new()
    {
        [ShortcutType.SongsLibrary] = ("songs", "Choose a song", "play/"),
        [ShortcutType.SongCollection] = ("songs", "See the featured songs", "play/"),
        [ShortcutType.Tuner] = ("tuner", "Tune your ukulele", "tune/"),
        [ShortcutType.Quiz] = ("quiz", "Take a chord quiz", "practice/chordquiz/m1?chords=C,Am,F&randomized_quiz=true"),
        [ShortcutType.ChordPracticeCollection] = ("chord-grid", "Practise chords", "practice/chord/m1?chords=C,Am,F"),
        [ShortcutType.StrummingPracticeCollection] = ("strumming-hand", "Practise strumming", "learn/strum_patterns.json"),
        [ShortcutType.LearningPath] = ("learn", "Go on with your lessons", "learn/?whole_path=true"),
        [ShortcutType.TodaysPractice] = ("practice", "See today's practice", "practicepage/"),
    };

    /// One for each place.
    public static IEnumerable<SceneObject> For(IEnumerable<DailyChallengeObjective> open) =>
        from type in open.Select(static objective =>
            DailyChallengeTemplateConfig.GetShortcutTypeForChallengeType(objective.Type)).Distinct()
        where Ways.ContainsKey(type)
        let way = Ways[type]
        group (type, way) by way.Address into place
        let shown = place.First()
        select Rows.Leading(shown.way.Icon, shown.way.Title, () =>
        {
            // The row reports its use before it leaves the page. Without a manager only the report
            // is left out, and the address still opens.
            DailyChallengeManager.Instance?.OnShortcutUsed.Raise($"{shown.type}");
            RouterSingleton.PushUrl(shown.way.Address);
        });
}
