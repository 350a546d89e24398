using Tirro.Levels;

namespace Tirro.Learn;

/// <summary>The progress within the unit of a diploma.</summary>
/// <param name="Path">The path of the unit, "standard" or "baritone".</param>
/// <param name="Done">The number of completed lessons.</param>
/// <param name="Total">The number of all lessons; 0 until the path is loaded.</param>
/// <param name="IsCompleted">Whether all modules are completed.</param>
internal readonly record struct UnitProgressState(string Path, int Done, int Total, bool IsCompleted)
{
    public static UnitProgressState ForDiploma(Diploma diploma)
    {
        var (unit, path) = (diploma.Index, ActivityDataManager.GetPathName(diploma.LearningPathType));
        if (ActivityDataManager.Instance is not { } lessons
            || lessons.GetLessonsForUnit(unit, path).Count is not (var total and > 0))
        {
            return new(path, 0, 0, false);
        }

        var done = Math.Min(total, lessons.GetLessonsCompletedInUnit(unit, path));
        return new(path, done, total, lessons.GetUnitCompleted(unit, path));
    }
}
