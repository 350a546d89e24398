/*
 * Turns the "home_continue" placeholder of a page into at most one card item. The learning path
 * supplies the current module and its next lesson, and the visit data tells how much is done. A
 * learner whose place is unknown gets an invitation to the whole path instead, and an empty list
 * removes the card. HomePageContinueWidgetRenderer later draws the item and completes its progress
 * count.
 */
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
        // This comes after the check for a current module, so a learner without one gets no
        // invitation either. The invitation leaves the lesson counts at 0, which makes the
        // renderer omit the progress bar.
        if (Progression.IsPlaceUnknown())
            return [CreatePathInvitation()];
        var nextLesson = path.GetNextLesson(currentModule);
        var isModuleBegun = visits.GetCompletedLessonsCountForCollection(currentModule) > 0;
        var lesson = path.GetNode(nextLesson, currentModule);
        // A card without a title or a link would be blank or lead nowhere, so it is logged and
        // left out.
        if (lesson["title"].AsText.Length == 0 || lesson["link"].AsText.Length == 0)
        {
            Log.Attention(
                "Error while loading HomePageContinueWidget title or image was empty for lessonNumber: "
                + $"{nextLesson} at collection {currentModule}");
            return [];
        }

        var moduleNumber = lesson["module_number"].AsInt;
        var lessonCount = modules.Sum(path.GetCollectionLength);
        // Someone who starts at module 3 without completed lessons reads "Begin Module 3" under
        // "Resume your progress", because the other heading also needs module 1.
        var isBeginner = modules.All(name => visits.GetCompletedLessonsCountForCollection(name) == 0);
        return
        [
            new ContinueItem
            {
                // LessonsCompleted leaves out the current module, since the renderer adds its
                // count when it draws. With modules of 10, 12 and 8 lessons, the first completed
                // and 3 lessons done in the second, it is 10, and the bar shows 13 of 30, about 43
                // percent.
                Id = "home_continue",
                Link = path.GetContinueFromHomeRedirect(lesson).AsText,
                Title = lesson["title"].AsText,
                Subtitle = $"{(isModuleBegun ? "Continue" : "Begin")} Module {moduleNumber}",
                ContentHeading = isBeginner && moduleNumber == 1 ? "Begin your journey" : "Resume your progress",
                LessonNumber = lesson["lesson_number"].AsInt,
                CardType = lesson["card_type"].AsText,
                Collection = currentModule,
                LessonsAmount = lessonCount,
                LessonsTotal = lessonCount,
                LessonsCompleted = modules.Where(name => name != currentModule).Sum(
                    name => path.IsModuleCompleted(name)
                        ? path.GetCollectionLength(name) : visits.GetCompletedLessonsCountForCollection(name)),
            }.ToJson(),
        ];
    }

    /// <summary>Creates a card that leads to the whole path, where the learner can skip what they know.</summary>
    private static JsonNode CreatePathInvitation() => new ContinueItem
    {
        Id = "home_continue",
        Link = PathProgress.WholePathUrl,
        Title = "Find your place on the path",
        Subtitle = "Skip what you know",
        ContentHeading = "Begin your journey",
    }.ToJson();
}
