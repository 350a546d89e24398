using Tirro.Learn;
using Tirro.Shell;

namespace Tirro.Home;

/// <summary>Finds the lesson with which the learner continues.</summary>
internal static class HomePageContinueWidgetState
{
    public static JsonNode Process(JsonNode page) =>
        JsonMacroExpand.PerformContentMacroExpansion(page, new Dictionary<string, JsonMacroExpand.Macro>
        {
            ["home_continue"] = static _ => ContinueFromHomeMacro(),
        });

    /// <summary>Creates the JSON item of the card, or nothing if the learner has completed all lessons.</summary>
    public static IEnumerable<JsonNode> ContinueFromHomeMacro()
    {
        if (ActivityDataManager.Instance is not { } path)
            return [];
        var currentModule = Progression.GetCurrentLearningPathCollection();
        if (currentModule.Length == 0)
            return [];
        var visits = path.ContentVisitData.Value;
        var modules = path.GetCollectionNamesForLearningPath(path.GetTuningType());
        if (Progression.IsPlaceUnknown())
            return [CreatePathInvitation()];
        var nextLesson = path.GetNextLesson(currentModule);
        var isModuleBegun = visits.GetCompletedLessonsCountForCollection(currentModule) > 0;
        var lesson = path.GetNode(nextLesson, currentModule);
        if (lesson["title"].AsText.Length == 0 || lesson["link"].AsText.Length == 0)
        {
            Log.Attention(
                "Error while loading HomePageContinueWidget title or image was empty for lessonNumber: "
                + $"{nextLesson} at collection {currentModule}");
            return [];
        }

        var moduleNumber = lesson["module_number"].AsInt;
        var lessonCount = modules.Sum(path.GetCollectionLength);
        var isBeginner = modules.All(name => visits.GetCompletedLessonsCountForCollection(name) == 0);
        return
        [
            JsonNode.Object(
                ("type", "home_continue"), ("id", "home_continue"), ("link", path.GetContinueFromHomeRedirect(lesson)),
                ("title", lesson["title"].AsText),
                ("subtitle", $"{(isModuleBegun ? "Continue" : "Begin")} Module {moduleNumber}"),
                ("content_heading", isBeginner && moduleNumber == 1 ? "Begin your journey" : "Resume your progress"),
                ("lesson_number", lesson["lesson_number"].AsInt), ("card_type", lesson["card_type"].AsText),
                // The card shows its progress only if it has both numbers.
                ("collection", currentModule), ("lessons_amount", lessonCount), ("lessons_total", lessonCount),
                // The card itself adds the lessons of the current module.
                ("lessons_completed", modules.Where(name => name != currentModule).Sum(
                    name => path.IsModuleCompleted(name)
                        ? path.GetCollectionLength(name) : visits.GetCompletedLessonsCountForCollection(name)))),
        ];
    }

    /// <summary>Creates a card that leads to the whole path, where the learner can skip what they know.</summary>
    private static JsonNode CreatePathInvitation() => JsonNode.Object(
        ("type", "home_continue"), ("id", "home_continue"), ("link", PathProgress.WholePathUrl),
        ("title", "Find your place on the path"), ("subtitle", "Skip what you know"),
        ("content_heading", "Begin your journey"));
}
