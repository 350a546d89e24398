using Tirro.Learning;
using Tirro.Model;

namespace Tirro.Rewards;

/// <summary>Finds the lesson with which the learner continues.</summary>
internal static class HomePageContinueWidgetState
{
    /// <summary>Creates the item of the card, or nothing if the path is completed.</summary>
    public static IEnumerable<JsonNode> ContinueFromHomeMacro()
    {
        if (ActivityDataManager.Instance is not { } path)
            return [];
        var current = Progression.GetCurrentLearningPathCollection();
        if (current.Length == 0)
            return [];
        var visits = path.ContentVisitData.Value;
        var modules = path.GetCollectionNamesForLearningPath(path.GetTuningType());
        var number = path.GetNextLesson(current);
        var isBegun = visits.GetCompletedLessonsCountForCollection(current) > 0;
        var lesson = path.GetNode(number, current);
        if (lesson["title"].AsText.Length == 0 || lesson["link"].AsText.Length == 0)
        {
            Log.Attention(
                "Error while loading HomePageContinueWidget title or image was empty for lessonNumber: "
                + $"{number} at collection {current}");
            return [];
        }

        var module = lesson["module_number"].AsInt;
        var total = modules.Sum(path.GetCollectionLength);
        var isNewHere = modules.All(name => visits.GetCompletedLessonsCountForCollection(name) == 0);
        return
        [
            JsonNode.Object(
                ("type", "home_continue"), ("id", "home_continue"), ("link", path.GetContinueFromHomeRedirect(lesson)),
                ("title", lesson["title"].AsText),
                ("subtitle", $"{(isBegun ? "Continue" : "Begin")} Module {module}"),
                ("content_heading", isNewHere && module == 1 ? "Begin your journey" : "Resume your progress"),
                ("lesson_number", lesson["lesson_number"].AsInt), ("card_type", lesson["card_type"].AsText),
                // The card shows its progress only if it has both numbers.
                ("collection", current), ("lessons_amount", total), ("lessons_total", total),
                // The card itself adds the lessons of the current module.
                ("lessons_completed", modules.Where(name => name != current).Sum(name => path.IsDone(name)
                    ? path.GetCollectionLength(name) : visits.GetCompletedLessonsCountForCollection(name)))),
        ];
    }
}
