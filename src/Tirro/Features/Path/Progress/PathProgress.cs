using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Extends <see cref="Progression"/> with the learner's position on the path.</summary>
public static class PathProgress
{
    /// <summary>The address of the path, which also opens it if the courses were shown last.</summary>
    public const string WholePath = "learn/?whole_path=true";

    extension(Progression)
    {
        /// <summary>The module that the learner is on, or "" once all are completed. It is the first one that isn't
        /// completed, from where the learner has chosen to begin. After the last module, the skipped ones follow, the
        /// latest first.</summary>
        public static string GetCurrentLearningPathCollection()
        {
            if (ActivityDataManager.Instance is not { } path)
                return "";
            var modules = path.GetCollectionNamesForLearningPath(path.GetTuningType());
            var skippedCount = path.ContentVisitData.Value.GetFirstModule(path.GetTuningType()) - 1;
            return modules.Skip(skippedCount).Concat(modules.Take(skippedCount).Reverse())
                .FirstOrDefault(name => !path.IsDone(name)) ?? "";
        }

        /// <summary>The address of the next lesson, or "" once all are completed.</summary>
        public static string GetContinueLink()
        {
            var module = Progression.GetCurrentLearningPathCollection();
            return ActivityDataManager.Instance is { } path
                && path.GetNode(path.GetNextLesson(module), module) is { Kind: JsonKind.Object } lesson
                    ? path.GetContinueFromHomeRedirect(lesson).AsText : "";
        }
    }
}
