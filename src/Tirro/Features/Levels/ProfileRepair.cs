using Tirro.Model;

namespace Tirro.Levels;

/// <summary>Repairs a profile after two devices were used offline. Such a profile has the events of both, but the
/// totals and lists of only one. These are computed again from the events.</summary>
internal static class ProfileRepair
{
    public static TirroModel Repair(TirroModel model, ProgressionMetaData rules) => model with
    {
        ProgressionData = model.ProgressionData with { CategoryLevelData = SumLevels(model.ProgressionData, rules) },
        ContentVisits = model.ProgressionData.ProgressionEvents.Values
            .Where(static entry => entry.progressionSubtype == ProgressionSubtype.Lesson)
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
            .Where(static entry => entry.streakItem
                && entry.progressionSubtype is not (ProgressionSubtype.Lesson or ProgressionSubtype.SongPlay))
            .Select(static entry => entry.id).Distinct()
            .Where(static url => !url.Contains(ActivityUrl.TaskParameter, StringComparison.Ordinal))
            .Aggregate(model.ContentVisits, static (visits, url) =>
                visits.WithContentVisitState(url, ContentState.Completed));

    /// <summary>Adds up the XP of all events. A chest that was opened on both devices counts once. The result is never
    /// less than before, even if the rules have changed.</summary>
    private static CategoryLevelData SumLevels(ProgressionData progression, ProgressionMetaData rules)
    {
        var levels = progression.CategoryLevelData;
        HashSet<(string Url, ProgressionSubtype Reward)> chests = [];
        var earned = progression.ProgressionEvents.Values
            .Where(done => !done.id.StartsWith(DailyChallengeObjective.RewardUrlPrefix, StringComparison.Ordinal)
                || chests.Add((done.id, done.progressionSubtype)))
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
}
