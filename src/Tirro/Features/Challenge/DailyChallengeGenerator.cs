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

    public DailyChallengeData GenerateNewChallenge(TirroModel model) => new() { Objectives = Choose(model, []) };

    public List<DailyChallengeObjective> ReplaceImpossibleObjectives(TirroModel model) => Choose(
        model, model.DailyChallengeData.Objectives.FindAll(objective =>
            objective.CurrentProgress > 0 || IsPossible(model, objective.Type, objective.TargetValue)));

    /// <summary>Returns an objective for each tier.</summary>
    /// <param name="kept">Objectives that stay.</param>
    private List<DailyChallengeObjective> Choose(TirroModel model, List<DailyChallengeObjective> kept)
    {
        var random = ChooseRandom(model.DailyChallengeData);
        var objectives = kept.ToList();
        foreach (var (tier, templates) in Tiers.Where(tier => !kept.Exists(objective => objective.Tier == tier.Tier)))
        {
            var candidates = templates.Where(template =>
                objectives.TrueForAll(objective => objective.Type != template.Type)
                    && IsPossible(model, template.Type, template.TargetValue)).ToArray();
            if (candidates.Length > 0)
                objectives.Add(candidates[random.NextInt(0, candidates.Length)].ToObjective(tier));
        }

        return [.. objectives.OrderBy(static objective => objective.Tier)];
    }

    /// <summary>Returns the generator of random numbers for the next challenge. On a new day, it depends on the last
    /// challenge. Two devices without a network then choose the same objectives, and progress on both adds up.</summary>
    private static SeededRandom ChooseRandom(DailyChallengeData last)
    {
        if (!last.IsExpired || last.Objectives.Count == 0)
            return Stage.Running.Random;
        SeededRandom random = new();
        // string.GetHashCode differs from device to device.
        random.Seed(last.Objectives.SelectMany(static objective => objective.Id).Aggregate(
            Stage.Running.Clock.LocalNow.DayOfYear, static (seed, letter) => unchecked(seed * 31 + letter)));
        return random;
    }

    /// <summary>Whether the learner can reach an objective today.</summary>
    /// <param name="target">The number of activities, seconds or XP, depending on the type.</param>
    private bool IsPossible(TirroModel model, ChallengeType type, int target) =>
        (type != ChallengeType.CompletePracticeSession || HasPractice(model.PracticeSessionData.CurrentPracticeSession))
        && isPossible(type, target);

    /// <summary>Whether there is a daily practice that isn't done.</summary>
    private static bool HasPractice(PracticeSession practice)
    {
        var isDone = practice.Completed && practice.Timestamp.Date >= Stage.Running.Clock.LocalNow.Date;
        return practice is { Locked: false, Tasks.Count: > 0 } && !isDone;
    }
}
