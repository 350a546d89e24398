using Tirro.Levels;
using Tirro.Shell;

namespace Tirro.Learn;

/// <summary>Extends <see cref="Progression"/> with the learner's position on the path.</summary>
public static class PathProgress
{
    /// <summary>The URL of the path. It also switches from the courses back to the path.</summary>
    public const string WholePathUrl = "learn/?whole_path=true";

    /// <summary>The answer in the onboarding of learners who can't play yet.</summary>
    private const string BeginnersAnswer = "I'm new to ukulele";

    /// <summary>The answers in the onboarding of learners for whom the first module has nothing new.</summary>
    private static readonly string[] ExperiencedAnswers = ["I can play most songs", "I'm an advanced player"];

    extension(Progression)
    {
        /// <summary>Whether the learner could already play most songs when they began.</summary>
        public static bool IsExperienced() =>
            UserProps.TryGetUserProperty("user_skill_level", out var answer) && ExperiencedAnswers.Contains(answer);

        /// <summary>Whether an experienced learner hasn't begun the path yet, nor skipped any of it.</summary>
        public static bool IsPlaceUnknown() => Progression.IsExperienced() && ActivityDataManager.Instance is { } path
            && path.ContentVisitData.Value.GetPlace(path.GetTuningType()) == 0;

        /// <summary>Whether the learner is new to the ukulele, and the path hasn't taught them a chord yet.</summary>
        public static bool IsBeforeFirstChord() =>
            UserProps.TryGetUserProperty("user_skill_level", out var answer) && answer == BeginnersAnswer
                && ActivityDataManager.Instance?.GetLearnedChordsForLearningPathProgress() is [];

        /// <summary>The module that the learner is on, or "" once all are completed. That is the first one from their
        /// place on that isn't completed. After the last module, those before their place follow in reverse
        /// order.</summary>
        public static string GetCurrentLearningPathCollection()
        {
            if (ActivityDataManager.Instance is not { } path)
                return "";
            var modules = path.GetCollectionNamesForLearningPath(path.GetTuningType());
            var skippedCount = path.ContentVisitData.Value.GetPlace(path.GetTuningType()) - 1;
            return modules.Skip(skippedCount).Concat(modules.Take(skippedCount).Reverse())
                .FirstOrDefault(name => !path.IsModuleCompleted(name)) ?? "";
        }

        /// <summary>The URL of the module with the next lesson, or "" once all are completed.</summary>
        public static string GetContinueLink() => GetLinkOf(Progression.GetCurrentLearningPathCollection());

        /// <summary>The URL of the module that leads on to the diploma of a unit. If the learner has skipped the unit,
        /// that is its first module that isn't completed, and otherwise the one with the next lesson.</summary>
        public static string GetContinueLink(Diploma diploma)
        {
            var current = Progression.GetCurrentLearningPathCollection();
            if (ActivityDataManager.Instance is not { } path)
                return "";
            var tuning = path.GetTuningType();
            var modules = path.GetModulesForUnit(diploma.Index, tuning);
            var skipped = path.GetCollectionNamesForLearningPath(tuning)
                .Take(path.ContentVisitData.Value.GetSkip(tuning) - 1);
            return GetLinkOf(modules.Contains(current) ? current
                : modules.Intersect(skipped).FirstOrDefault(name => !path.IsModuleCompleted(name)) ?? current);
        }

        private static string GetLinkOf(string module) =>
            ActivityDataManager.Instance is { } path
                && path.GetNode(path.GetNextLesson(module), module) is { Kind: JsonKind.Object } lesson
                    ? path.GetContinueFromHomeRedirect(lesson).AsText : "";
    }
}
