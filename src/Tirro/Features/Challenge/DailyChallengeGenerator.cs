using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Draws the chests, each for another kind of activity.</summary>
/// <param name="isPractised">Whether the learner has come to the daily practice yet.</param>
internal sealed class DailyChallengeGenerator(Func<ContentVisitData, bool> isPractised) : IDailyChallengeGenerator
{
    private static readonly (ChallengeTier Tier, IReadOnlyList<ChallengeTemplate> Templates)[] Tiers =
    [
        (ChallengeTier.Bronze, DailyChallengeTemplateConfig.BronzeTemplates),
        (ChallengeTier.Silver, DailyChallengeTemplateConfig.SilverTemplates),
        (ChallengeTier.Gold, DailyChallengeTemplateConfig.GoldTemplates),
    ];

    /// <summary>As many as the learner's path has still.</summary>
    private static int OpenLessons => ActivityDataManager.Instance is { } path
        ? path.GetCollectionNamesForLearningPath(path.GetTuningType()).Where(module => !path.IsDone(module)).Sum(module =>
            path.GetCollectionLength(module)
                - path.ContentVisitData.Value.GetCompletedLessonsCountForCollection(module))
        : 0;

    public bool ShouldGenerateNewChallenge(DailyChallengeData currentChallenge) => currentChallenge.ShouldGenerateNew;

    public DailyChallengeData GenerateNewChallenge(TirroModel model)
    {
        List<DailyChallengeObjective> objectives = [];
        foreach (var (tier, templates) in Tiers)
        {
            var left = templates.Where(template =>
                objectives.TrueForAll(objective => objective.Type != template.Type)
                    && IsAvailable(template.Type, model)
                    && (template.Type != ChallengeType.CompleteNextLessons || template.TargetValue <= OpenLessons))
                .ToArray();
            if (left.Length > 0)
                objectives.Add(left[Stage.Running.Dice.Whole(0, left.Length)].ToObjective(tier));
        }

        return new() { Objectives = objectives };
    }

    private bool IsAvailable(ChallengeType type, TirroModel model) => type switch
    {
        ChallengeType.CompletePracticeSession =>
            model.PracticeSessionData.CurrentPracticeSession is { Locked: false, Tasks.Count: > 0 },
        ChallengeType.CompleteQuizzes => QuizChords.Known >= QuizChords.Needed,
        ChallengeType.JamAlongToJamTrack => isPractised(model.ContentVisits),
        _ => true,
    };
}
