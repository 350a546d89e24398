using Tirro.Model;
using Tirro.Shell;
using static Tirro.Model.ActivityUrl;
using static Tirro.Model.ProgressionSubtype;

namespace Tirro.Levels;

/// <summary>Repairs a profile after two devices were used offline. Such a profile has the events of both, but the
/// totals and lists of only one. These are computed again from the events.</summary>
internal static class ProfileRepair
{
    public static TirroModel Repair(TirroModel model, ProgressionMetaData rules) => model with
    {
        ProgressionData = model.ProgressionData with { CategoryLevelData = SumLevels(model.ProgressionData, rules) },
        ContentVisits = model.ProgressionData.ProgressionEvents.Values
            .Where(static entry => entry.progressionSubtype == Lesson)
            .Select(static entry => entry.id).Distinct()
            .Aggregate(
                WithPagesCompleted(model), static (visits, lesson) => visits.WithCollectionLessonCompleted(lesson)),
        // The flag may come from one device and the chests from the other, so it is computed from the chests.
        DailyChallengeData = model.DailyChallengeData with
        {
            IsCompleted = model.DailyChallengeData.Objectives is { Count: > 0 } chests
                && chests.TrueForAll(static chest => chest.IsCompleted),
        },
    };

    /// <summary>Marks the pages of all practices as completed, which the other device may only have opened. Songs are
    /// left out, since no page shows whether they are completed. So are daily tasks: each has a URL of its own, and
    /// after years there are thousands.</summary>
    private static ContentVisitData WithPagesCompleted(TirroModel model) =>
        model.ProgressionData.ProgressionEvents.Values
            .Where(static entry => entry.streakItem && entry.progressionSubtype is not (Lesson or SongPlay))
            .Select(static entry => entry.id).Distinct()
            .Where(static url => !url.Contains(TaskParameter, StringComparison.Ordinal))
            .Aggregate(model.ContentVisits, static (visits, url) =>
                visits.WithContentVisitState(url, ContentState.Completed));

    /// <summary>Adds up the XP of all events. What is rewarded only once counts once, even if both devices have
    /// recorded it. The result is never less than before, even if the rules have changed.</summary>
    private static CategoryLevelData SumLevels(ProgressionData progression, ProgressionMetaData rules)
    {
        var levels = progression.CategoryLevelData;
        HashSet<(ProgressionSubtype, string)> rewards = [];
        var earned = Progression.SetToLocalTime(progression.ProgressionEvents.Values)
            .Where(done => FindReward(done) is not { } reward || rewards.Add((done.progressionSubtype, reward)))
            .CountBy(static done => done.progressionSubtype)
            .Select(done => (Node: rules.FindNode(done.Key), Times: done.Value))
            .Where(static done => done.Node is not null)
            .GroupBy(static done => done.Node!.Category, static done => done.Node!.XpEarned * done.Times);
        foreach (var category in earned)
        {
            if (levels[category.Key] is var level && category.Sum() is var xp && xp > level.Xp)
                levels = levels.With(category.Key, level with { Xp = xp });
        }

        return levels;
    }

    /// <summary>Returns what an event was recorded for, if that is rewarded only once: a chest, a module, the first
    /// time in a lesson, on a day or in a week. Null for events that count each time.</summary>
    private static string? FindReward(ProgressionEvent done) => done.progressionSubtype switch
    {
        Lesson => null,
        CompleteModuleChords or CompleteModuleSkill or CompleteUnit => done.id,
        // The first tuning of the day is rewarded within a lesson, and once more outside.
        FirstTuningOfDay or FirstSongOfDay or ProgressionSubtype.DailyPractice =>
            $"{done.streakItem} {FormatDay(done.Timestamp)}",
        // There is no Sunday before the first day of the calendar, which stands for an unknown time.
        ActivateStreak => done.Timestamp == default ? null : FormatDay(CompletedWeek.SundayOf(done.Timestamp)),
        _ => done.id.StartsWith(DailyChallengeObjective.RewardUrlPrefix, StringComparison.Ordinal)
            || done.id.Contains("module_number=", StringComparison.Ordinal) ? done.id : null,
    };
}
