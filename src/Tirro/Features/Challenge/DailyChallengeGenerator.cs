using Tirro.Model;

namespace Tirro.Challenge;

/// <summary>Chooses a random objective for each tier, each for another kind of activity.</summary>
/// <param name="isPossible">Whether the learner is far enough on the path for an objective.</param>
internal sealed class DailyChallengeGenerator(Func<ChallengeTemplate, bool> isPossible) : IDailyChallengeGenerator
{
    private static readonly (ChallengeTier Tier, IReadOnlyList<ChallengeTemplate> Templates)[] Tiers =
    [
        (ChallengeTier.Bronze, DailyChallengeTemplateConfig.BronzeTemplates),
        (ChallengeTier.Silver, DailyChallengeTemplateConfig.SilverTemplates),
        (ChallengeTier.Gold, DailyChallengeTemplateConfig.GoldTemplates),
    ];

    public bool ShouldGenerateNewChallenge(DailyChallengeData currentChallenge) => currentChallenge.ShouldGenerateNew;

    public DailyChallengeData GenerateNewChallenge(TirroModel model)
    {
        var practice = model.PracticeSessionData.CurrentPracticeSession;
        var isPracticeDone = practice.Completed && practice.Timestamp.Date >= Stage.Running.Clock.LocalNow.Date;
        var hasPractice = practice is { Locked: false, Tasks.Count: > 0 } && !isPracticeDone;
        List<DailyChallengeObjective> objectives = [];
        foreach (var (tier, templates) in Tiers)
        {
            var candidates = templates.Where(template =>
                objectives.TrueForAll(objective => objective.Type != template.Type)
                    && (template.Type != ChallengeType.CompletePracticeSession || hasPractice) && isPossible(template))
                .ToArray();
            if (candidates.Length > 0)
                objectives.Add(candidates[Stage.Running.Random.NextInt(0, candidates.Length)].ToObjective(tier));
        }

        return new() { Objectives = objectives };
    }
}
