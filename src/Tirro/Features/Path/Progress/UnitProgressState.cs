using Modules.Audio.Tuner;

namespace Tirro.Learning;

/// <summary>The progress within the unit of a diploma.</summary>
/// <param name="Path">Which the unit is on, "standard" or "baritone".</param>
/// <param name="Done">Lessons.</param>
/// <param name="Total">None until the path has been loaded.</param>
/// <param name="IsCompleted">With its last module.</param>
internal readonly record struct UnitProgressState(string Path, int Done, int Total, bool IsCompleted)
{
    public static UnitProgressState ForDiploma(Diploma diploma)
    {
        var (unit, path) = (diploma.Index, ActivityDataManager.PathOf(diploma.LearningPathType));
        if (ActivityDataManager.Instance is not { } lessons
            || lessons.GetLessonsForUnit(unit, path).Count is not (var total and > 0))
        {
            return new(path, 0, 0, false);
        }

        var done = Math.Min(total, lessons.GetLessonsCompletedInUnit(unit, path));
        return new(path, done, total, lessons.GetUnitCompleted(unit, path));
    }
}
