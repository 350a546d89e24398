using Tirro.Model;

namespace Tirro.Learning;

/// <summary>A learner may have gone on with two devices apart. Their profile then has everything that was done on
/// either, but only one device's sums and lists: what those lack follows from what was done.</summary>
internal static class ProgressMerger
{
    public static TirroModel Repair(TirroModel model, ProgressionMetaData rules) => model with
    {
        ProgressionData = model.ProgressionData with { CategoryLevelData = LevelsOf(model.ProgressionData, rules) },
        ContentVisits = model.ProgressionData.ProgressionEvents.Values
            .Where(static done => done.progressionSubtype == ProgressionSubtype.Lesson)
            .Select(static done => done.id).Distinct()
            .Aggregate(model.ContentVisits, static (visits, lesson) => visits.WithCollectionLessonCompleted(lesson)),
        // One device may have filled its chests, and the chests be those of the other.
        DailyChallengeData = model.DailyChallengeData with
        {
            IsCompleted = model.DailyChallengeData.Objectives is { Count: > 0 } chests
                && chests.TrueForAll(static chest => chest.IsCompleted),
        },
    };

    /// <summary>Rules that have changed since take nothing away.</summary>
    private static CategoryLevelData LevelsOf(ProgressionData progression, ProgressionMetaData rules)
    {
        var levels = progression.CategoryLevelData;
        var earned = progression.ProgressionEvents.Values.CountBy(static done => done.progressionSubtype)
            .Select(done => (Node: rules.NodeOf(done.Key), Times: done.Value))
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
