using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learn;

/// <summary>Turns a list of lessons or modules into a path. Each one is locked until the one before it is completed,
/// and they are placed in turn in the middle, to the right and to the left.</summary>
internal static class PathFilters
{
    /// <summary>How far cards are moved sideways from the middle.</summary>
    private const float MaxOffset = 80;

    /// <summary>Returns a changed copy of a page's JSON description.</summary>
    public static JsonNode Apply(JsonNode document)
    {
        var page = ContentConditions.ApplyContentFilters(document).DeepCopy();
        LinkItems(page);
        LinkToNextModule(page);
        GroupModuleEnd([.. page["content"].Items.SkipWhile(static item => !IsPathCard(item))]);
        ApplyCurvedOffsetPattern(page["content"].Items.Where(IsPathCard));
        return page;
    }

    /// <summary>Whether an item is a card of the path.</summary>
    private static bool IsPathCard(JsonNode item) => item["type"].AsText is var type
        && (type is "learn_new" or "learn_diploma" || type.StartsWith("learn_module", StringComparison.Ordinal));

    /// <summary>Connects each item of a list with the one before it, and numbers them. The same is done for lists
    /// within the list.</summary>
    private static void LinkItems(JsonNode list)
    {
        if (list["content"].Kind != JsonKind.Array)
            return;
        JsonNode[] items =
        [
            .. list["content"].Items.Where(static item =>
                item["type"].AsText != "baritone_complete" || BaritoneCompleteRenderer.IsPathCompleted()),
        ];
        list["content"] = JsonNode.Array(items);
        foreach (var item in items)
            LinkItems(item);
        LinkModules(items);
        // Only the page itself has a URL. The lessons of lists within it aren't locked, nor those of a skipped module.
        LinkLessons(items, !list["remove_soft_lock"].AsBool && list["fetched_from"].AsText.Length > 0
            && !IsSkipped(list["content_tracking"]["collection_popup"]));
        AddItemIdByModule(items);
        if (list.Has("unit"))
            NumberItems(items.Where(static item => item["type"].AsText is "learn_new" or "learn_module"));
        // "nux" is the path for new users.
        if (list["content_tracking"]["content_id"].AsText == "learn_nux")
            NumberItems(items.Where(static item => item["type"].AsText == "learn_module"));
    }

    private static void AddItemIdByModule(JsonNode[] items)
    {
        foreach (var item in items.Where(static item => !item.Has("id") && item.Has("module_number")))
            item["id"] = item["module_number"];
    }

    private static void LinkModules(JsonNode[] items)
    {
        JsonNode? previous = null;
        var isFirst = true;
        foreach (var item in items.Where(static item => item["type"].AsText is "learn_module" or "learn_diploma"))
        {
            if (!isFirst)
                item["soft_lock"] = true;
            isFirst = false;
            if (item["type"].AsText != "learn_module")
                continue;
            if (previous is not null)
            {
                item["previous_module"] = previous["module"].AsText;
                item["previous_module_lessons"] = previous.Has("lessons") ? previous["lessons"].AsInt
                    : ActivityDataManager.Instance?.GetCollectionLength(
                        previous[previous.Has("collection") ? "collection" : "module"].AsText) ?? 0;
            }

            if (item.Has("module"))
                previous = item;
        }

        // All modules up to the furthest skip are open.
        if (ActivityDataManager.Instance is not { } path)
            return;
        var skip = path.ContentVisitData.Value.GetSkip(path.GetTuningType());
        foreach (var item in items.Where(static item => item["type"].AsText == "learn_module").Take(skip))
            item["soft_lock"] = false;
    }

    private static void LinkLessons(JsonNode[] items, bool isLocking)
    {
        var isFirst = true;
        for (var i = 0; i < items.Length; i++)
        {
            if (items[i]["type"].AsText != "learn_new")
                continue;
            if (!isFirst && isLocking)
                items[i]["soft_lock"] = true;
            isFirst = false;
            if (i > 0 && items[i - 1].Has("data_link"))
            {
                items[i]["previous_lesson_number"] = ActivityDataManager.Instance?
                    .GetNodeWithKey(items[i - 1]["data_link"].AsText)["lesson_number"].AsInt ?? 0;
            }
        }
    }

    /// <summary>Whether the learner has skipped the module of a page.</summary>
    /// <param name="popup">The popup for the completed module, which has its number.</param>
    private static bool IsSkipped(JsonNode popup) =>
        ActivityDataManager.Instance is { } path && popup["module_number"].AsInt is var number and > 0
        && number < path.ContentVisitData.Value.GetSkip(path.GetTuningType());

    /// <summary>Makes the end of a module's page lead to the next module if that is open.</summary>
    private static void LinkToNextModule(JsonNode page)
    {
        var tracking = page["content_tracking"];
        var (module, popup) = (tracking["collection"].AsText, tracking["collection_popup"]);
        // The last module has no footer.
        var lessons = ActivityDataManager.Instance?.GetCollectionLength(module) ?? 0;
        if (lessons == 0 || !popup.Has("footer"))
            return;
        var visits = CoreModelLocator.CoreModel.Value.ContentVisits;
        var isDone = visits.HasModuleCompleted(module, lessons);
        if (!isDone && !IsSkipped(popup)
            && visits.GetContentVisitState(popup["continue_link"].AsText) < ContentState.Visited)
        {
            return;
        }

        foreach (var end in page["content"].Items.Where(static item => item["type"].AsText == "module_end"))
        {
            end["subtitle"] = isDone ? "All lessons here are done." : "It is open for you already.";
            end["buttonText"] = popup["button_text"];
            end["link"] = popup["continue_link"];
        }
    }

    /// <summary>Puts the two items below the lessons into sections of their own, which stand side by side on a wide
    /// page.</summary>
    private static void GroupModuleEnd(IReadOnlyList<JsonNode> items)
    {
        if (items.Any(static item => item["type"].AsText == "module_end"))
        {
            foreach (var item in items.Where(static item => item["type"].AsText is "list" or "module_end"))
                item["section"] = item["type"];
        }
    }

    private static void NumberItems(IEnumerable<JsonNode> items)
    {
        var number = 0;
        foreach (var item in items)
            item["display_number"] = ++number;
    }

    /// <summary>Moves the cards sideways, in the order middle, right, middle, left.</summary>
    private static void ApplyCurvedOffsetPattern(IEnumerable<JsonNode> cards)
    {
        var index = 0;
        foreach (var card in cards)
        {
            var offset = MathF.Sin(index++ * MathF.PI / 2) * MaxOffset;
            if (!card.Has("card_offset_left"))
                card["card_offset_left"] = Math.Clamp(50 + offset, 0, 100);
            if (!card.Has("card_offset_right"))
                card["card_offset_right"] = Math.Clamp(50 - offset, 0, 100);
        }
    }
}
