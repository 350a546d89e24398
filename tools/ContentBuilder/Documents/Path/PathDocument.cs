/*
 * Turns the units of a learning path into JSON pages, one for each tuning. WriteAll groups the
 * units, Write joins the items of a group into one page, Items makes a unit's header, cards and
 * diploma, and Card makes the card of one module. All of it runs only while the caller goes
 * through the result of WriteAll.
 */
using System.Text.Json.Nodes;

namespace ContentBuilder.Documents;

/// <summary>Writes the page of a path: its units, each with its modules and its diploma.</summary>
internal static class PathDocument
{
    /// <summary>The name of the standard path in the learner's progress.</summary>
    private const string Standard = "learn_nux";

    private const string Baritone = "learn_baritone";

    /// <summary>
    /// Units of the same tuning share a page and keep their order in the path, even where units of
    /// another tuning stand between them.
    /// </summary>
    public static IEnumerable<(string Path, string Text)> WriteAll(LearningPath path) =>
        path.Units.GroupBy(static unit => unit.Tuning).Select(static way =>
            ($"pages/learn/{way.Key}.json", Write(way).ToJsonString()));

    private static JsonObject Write(IEnumerable<Unit> units) => new()
    {
        ["scroll_to_top"] = false, ["background_line"] = "page", ["gradient_background"] = true,
        ["content"] = new JsonArray([.. units.SelectMany(Items), .. units.Any(static unit => unit.IsBaritone)
            ? [new JsonObject { ["type"] = "baritone_complete", ["id"] = "onward" }] : Array.Empty<JsonNode>()]),
    };

    private static IEnumerable<JsonNode> Items(Unit unit) =>
    [
        new JsonObject
        {
            // The first module lends the unit its icon, so a unit without modules fails here.
            ["type"] = "learn_unit_header", ["id"] = "unit_" + unit.Id, ["content"] = unit.Name, ["unit"] = unit.Id,
            ["icon"] = unit.Modules[0].Icon, ["subtitle"] = $"{unit.Modules.Sum(static module => module.Minutes)} min",
        },
        .. unit.Modules.Select(Card),
        new JsonObject
        {
            ["type"] = "learn_diploma", ["id"] = "diploma_" + unit.Id, ["diploma_id"] = unit.Id, ["unit"] = unit.Id,
            ["unit_number"] = unit.Number, ["tuning_type"] = unit.Tuning, ["link"] = "diploma/" + unit.Id,
        },
    ];

    private static JsonObject Card(Module module)
    {
        JsonObject card = new()
        {
            ["type"] = "learn_module", ["id"] = module.Collection, ["module"] = module.Collection,
            ["learn_path"] = module.Unit.IsBaritone ? Baritone : Standard, ["module_number"] = module.Number,
            ["title"] = module.Name, ["icon"] = module.Icon, ["unit"] = module.Unit.Id,
            ["lessons"] = module.Lessons.Length, ["link"] = ModuleDocument.AddressOf(module),
        };
        // Without a skip name the property is left out, rather than written as null.
        if (module.SkipName is { } name)
            card["skip_name"] = name;
        return card;
    }
}
