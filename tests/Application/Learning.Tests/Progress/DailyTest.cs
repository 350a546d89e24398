/*
 * Shared ground for tests of the daily chests and the daily practice. OpenHome starts the app and
 * waits until both have been generated; the other helpers then change the model or report an
 * activity, and step the host so that the managers can react.
 */
using Tirro.Challenge;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>Tests what changes every day.</summary>
public abstract class DailyTest : ApplicationTest
{
    /// <summary>
    /// Read anew on each access, so it reflects the latest swap. A copy kept in a variable stays as
    /// it was.
    /// </summary>
    protected static TirroModel Model => CoreModelLocator.CoreModel.Value;

    protected static PracticeSession Practice => Model.PracticeSessionData.CurrentPracticeSession;

    protected void OpenHome()
    {
        Open();
        Host.StepUntil(() =>
            DailyChallengeManager.Instance?.GetChallengeObservable() is { Value.ShouldGenerateNew: false }
            && ActivityDataManager.Instance?.ActivityNodes is not null && Practice.Tasks is not null);
        Host.Step(5);
    }

    /// <summary>Sets the tasks of the chests.</summary>
    protected void SetObjectives(params ChallengeType[] types)
    {
        // The position gives the id and the tier: the second type gets "1" and the tier with the
        // value 1. A target of 1 lets a single activity fill a chest.
        var objectives = types.Select(static (type, i) => new DailyChallengeObjective
        {
            Id = $"{i}", Type = type, Title = $"{type}", Tier = (ChallengeTier)i, TargetValue = 1,
        });
        CoreModelLocator.CoreModel.CursorDailyChallengeData().Swap(today => today.WithObjectives([.. objectives]));
        Host.Step(2);
    }

    /// <summary>Skips to a module. Learners who are experienced know all modules before it.</summary>
    protected void SkipAsExperienced(int module)
    {
        // Set before the skip, so that the property is there when the change of visits is handled.
        UserProps.SetUserProperty("user_skill_level", "I can play most songs");
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(visits => visits.WithSkip("standard", module));
        Host.Step(5);
    }

    protected void Complete(string activity)
    {
        Progression.Complete(activity);
        Host.Step(5);
    }
}
