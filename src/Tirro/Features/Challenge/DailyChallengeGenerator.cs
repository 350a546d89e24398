using Tirro.Model;

namespace Tirro.Challenge;

/// <summary>Chooses a random objective for each tier, each for another kind of activity.</summary>
/// <param name="isPossible">Whether the learner is far enough on the path for an objective with this target.</param>
internal sealed class DailyChallengeGenerator(Func<ChallengeType, int, bool> isPossible) : IDailyChallengeGenerator
{
    private static readonly (ChallengeTier Tier, IReadOnlyList<ChallengeTemplate> Templates)[] Tiers =
    [
        (ChallengeTier.Bronze, DailyChallengeTemplateConfig.BronzeTemplates),
        (ChallengeTier.Silver, DailyChallengeTemplateConfig.SilverTemplates),
        (ChallengeTier.Gold, DailyChallengeTemplateConfig.GoldTemplates),
    ];

    public bool ShouldGenerateNewChallenge(DailyChallengeData currentChallenge) => currentChallenge.ShouldGenerateNew;

    public bool IsPossible(TirroModel model, ChallengeType type, int target) =>
        (type != ChallengeType.CompletePracticeSession || HasPractice(model.PracticeSessionData.CurrentPracticeSession))
        && isPossible(type, target);

    public DailyChallengeData GenerateNewChallenge(TirroModel model)
    {
        List<DailyChallengeObjective> objectives = [];
        foreach (var (tier, templates) in Tiers)
        {
            var candidates = templates.Where(template =>
                objectives.TrueForAll(objective => objective.Type != template.Type)
                    && IsPossible(model, template.Type, template.TargetValue)).ToArray();
            if (candidates.Length > 0)
                objectives.Add(candidates[Stage.Running.Random.NextInt(0, candidates.Length)].ToObjective(tier));
        }

        return new() { Objectives = objectives };
    }

    /// <summary>Whether there is a daily practice that isn't done.</summary>
    private static bool HasPractice(PracticeSession practice)
    {
        var isDone = practice.Completed && practice.Timestamp.Date >= Stage.Running.Clock.LocalNow.Date;
        return practice is { Locked: false, Tasks.Count: > 0 } && !isDone;
    }
}
