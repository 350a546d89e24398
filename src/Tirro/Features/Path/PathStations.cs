/*
 * Turns the items of a page into the points that the background line runs through. Of picks a
 * describing method by the kind of page, which gives a card's type and whether it is locked, or
 * null for items the line passes by. Nodes are yielded lazily, so the learner's progress is read
 * while the caller enumerates.
 */
using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Finds the nodes of the line on a page: modules and diplomas on the path, lessons in a module.</summary>
internal static class PathStations
{
    /// <summary>The sideways offset at which the line passes a heading between its name and its duration.</summary>
    private const float BesideHeading = 62;

    private static ContentVisitData Visits => CoreModelLocator.CoreModel.Value.ContentVisits;

    /// <param name="middleOf">Returns the centre of an item's card in the list, by the item's id.</param>
    public static IEnumerable<BackgroundLineNode> Of(JsonNode page, Func<string, float> middleOf)
    {
        Func<JsonNode, (string Type, bool IsLocked)?> look = page["background_line"].AsText switch
        {
            "page" => DescribeModule,
            "collection" => DescribeLesson,
            _ => static _ => null,
        };
        BackgroundLineNode? before = null;
        foreach (var item in page["content"].Items)
        {
            // A null description does not match this pattern, so such an item falls through to the
            // heading check.
            if (look(item) is var (type, isLocked))
            {
                // Half the difference is how far the card's centre is shifted: 40 on the left and
                // 0 on the right move it by 20.
                var beside = (item["card_offset_left"].AsFloat - item["card_offset_right"].AsFloat) / 2;
                if (item["type"].AsText == "learn_new")
                    beside *= LearnCardRenderer.OffsetFactor;
                before = new(new(beside, Middle()), type, isLocked);
            }
            else if (before is not null && item["type"].AsText == "learn_unit_header")
            {
                // A heading repeats the type and lock of the node before it. One above the first
                // card has nothing to repeat and is skipped.
                before = before.Value with { Position = new(BesideHeading, Middle()), HasCard = false };
            }
            else
            {
                continue;
            }

            yield return before.Value;

            float Middle() => middleOf(item["id"].AsText);
        }
    }

    /// <summary>
    /// Module number 1 is never locked; another is only while its link is unvisited and its
    /// collection not completed. A diploma stays locked until its unit is known to be completed.
    /// </summary>
    private static (string, bool)? DescribeModule(JsonNode item) => item["type"].AsText switch
    {
        "learn_module" => (item["unit"].AsText, item["module_number"].AsInt != 1
            && Visits.GetContentVisitState(item["link"].AsText) < ContentState.Visited
            && Visits.GetCollectionCompletionState(item["module"].AsText) != CompletionState.Completed),
        "learn_diploma" => (item["unit"].AsText, ActivityDataManager.Instance?.GetUnitCompleted(
            item["unit_number"].AsInt, item["tuning_type"].AsText) != true),
        _ => null,
    };

    private static (string, bool)? DescribeLesson(JsonNode item)
    {
        if (item["type"].AsText != "learn_new")
            return null;
        if (!item.Has("data_link"))
            return (item["card_type"].AsText, false);
        var lesson = ActivityDataManager.Instance?.GetNodeWithKey(item["data_link"].AsText) ?? JsonNode.Missing;
        var (module, number) = (lesson["collection"].AsText, lesson["lesson_number"].AsInt);
        // A soft lock opens as soon as either this lesson or the previous one is completed: lesson
        // 3 is open once 2 is done, and also if 3 was done without 2.
        return (lesson["card_type"].AsText, item["soft_lock"].AsBool && !Visits.HasLessonCompleted(module, number)
            && !Visits.HasLessonCompleted(module, item["previous_lesson_number"].AsInt));
    }
}
