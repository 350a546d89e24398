using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Where the learner is on the path, asked along with all else that they have done.</summary>
public static class PathProgress
{
    /// <summary>The path itself, also for somebody who has looked at the courses beside it last.</summary>
    public const string WholePath = "learn/?whole_path=true";

    extension(Progression)
    {
        /// <summary>The module that the learner is on, or "" once all are completed: the first that isn't, from where
        /// they have chosen to begin. What else they look into leads them nowhere else. Whoever has come to the end
        /// goes on with what lies just before that place, for they know the very first steps best.</summary>
        public static string GetCurrentLearningPathCollection()
        {
            if (ActivityDataManager.Instance is not { } path)
                return "";
            var modules = path.GetCollectionNamesForLearningPath(path.GetTuningType());
            var before = path.ContentVisitData.Value.GetFirstModule(path.GetTuningType()) - 1;
            return modules.Skip(before).Concat(modules.Take(before).Reverse())
                .FirstOrDefault(name => !path.IsDone(name)) ?? "";
        }

        /// <summary>The page with the lesson that comes next, or "" once all are done.</summary>
        public static string GetContinueLink()
        {
            var module = Progression.GetCurrentLearningPathCollection();
            return ActivityDataManager.Instance is { } path
                && path.GetNode(path.GetNextLesson(module), module) is { Kind: JsonKind.Object } lesson
                    ? path.GetContinueFromHomeRedirect(lesson).AsText : "";
        }
    }
}
