using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Where the learner is on the path, asked along with all else that they have done.</summary>
public static class PlaceOnPath
{
    extension(Progression)
    {
        /// <summary>The module that the learner is on, or "" once all are completed: that of their last lesson or one
        /// after it, for some have begun further on.</summary>
        public static string GetCurrentLearningPathCollection()
        {
            if (ActivityDataManager.Instance is not { } path)
                return "";
            var modules = path.GetCollectionNamesForLearningPath(path.GetTuningType());
            var last = Progression.ProgressionData.Value.ProgressionEvents.Values
                .Where(static done => done.progressionSubtype == ProgressionSubtype.Lesson)
                .MaxBy(static done => done.Timestamp);
            var module = last is null ? null : Url.Parse(last.id).GetQueryFirstParameter("collection");
            return modules.SkipWhile(name => name != module).Concat(modules)
                .FirstOrDefault(name => !path.IsDone(name)) ?? "";
        }
    }
}
