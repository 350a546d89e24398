using Tirro.Model;

namespace Tirro.Learn;

/// <summary>Finds the nodes of the line that runs behind the cards: modules and diplomas on the path, lessons in a
/// module.</summary>
internal static class PathLineNodes
{
    /// <summary>How far to the side the line passes a heading, between its name and its duration.</summary>
    private const float HeadingOffset = 62;

    private static ContentVisitData Visits => CoreModelLocator.CoreModel.Value.ContentVisits;

    /// <summary>Returns the nodes from top to bottom.</summary>
    /// <param name="page">The JSON description of the page, with its cards.</param>
    /// <param name="centreOf">Returns the centre of an item's card in the list, by the item's id.</param>
    public static IEnumerable<BackgroundLineNode> Of(JsonNode page, Func<string, float> centreOf)
    {
        Func<JsonNode, (string Type, bool IsLocked)?> describe = page["background_line"].AsText switch
        {
            "page" => DescribeModule,
            "collection" => DescribeLesson,
            _ => static _ => null,
        };
        BackgroundLineNode? previous = null;
        foreach (var item in page["content"].Items)
        {
            if (describe(item) is var (type, isLocked))
            {
                var offset = (item["card_offset_left"].AsFloat - item["card_offset_right"].AsFloat) / 2;
                if (item["type"].AsText == "learn_new")
                    offset *= LearnCardRenderer.OffsetFactor;
                previous = new(new(offset, Middle()), type, isLocked);
            }
            else if (previous is not null && item["type"].AsText == "learn_unit_header")
            {
                previous = previous.Value with { Position = new(HeadingOffset, Middle()), HasCard = false };
            }
            else
            {
                continue;
            }

            yield return previous.Value;

            float Middle() => centreOf(item["id"].AsText);
        }
    }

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
        return (lesson["card_type"].AsText, item["soft_lock"].AsBool && !Visits.HasLessonCompleted(module, number)
            && !LearnCardRenderer.CheckForPreviousLessonCompletion(module, item["previous_lesson_number"].AsInt));
    }
}
