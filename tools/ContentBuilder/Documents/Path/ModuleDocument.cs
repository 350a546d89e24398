/*
 * Writes one page for each module, with its lessons, its abilities and a popup for its completion.
 * WriteAll goes through each path separately and hands Write the module, the one after it and the
 * chords taught so far. A missing next module marks the end of the path, which changes the texts
 * and links both on the page and in the popup.
 */
using System.Text.Json.Nodes;

namespace ContentBuilder.Documents;

/// <summary>Writes the page of a module: its lessons, and the popup that appears when all of them are
/// completed.</summary>
internal static class ModuleDocument
{
    /// <summary>The first module after which there is a daily practice.</summary>
    private const int FirstWithPractice = 3;

    /// <summary>The URL of the path. Without its parameter, a learner who was last on the courses would get
    /// those.</summary>
    private const string WholePath = "learn/?whole_path=true";

    public static IEnumerable<(string Path, string Text)> WriteAll(LearningPath path)
    {
        // Standard and baritone modules are numbered separately, so they are grouped before
        // looking for the next one. Otherwise the last standard module would lead on to the first
        // baritone module.
        foreach (var way in path.Modules.GroupBy(static module => module.Unit.IsBaritone))
        {
            Module[] modules = [.. way];
            for (var i = 0; i < modules.Length; i++)
            {
                // Behind the last module, ElementAtOrDefault returns null, which Write and Popup
                // take for the end of the path.
                yield return ($"pages/learn/{modules[i].Collection}.json",
                    Write(modules[i], modules.ElementAtOrDefault(i + 1), ChordsUpTo(modules, i)).ToJsonString());
            }
        }
    }

    /// <summary>
    /// Module 4 in unit 1 of the standard path gets
    /// learn/module_1_4.json?day=4&amp;collection=module_1_4.
    /// </summary>
    public static string AddressOf(Module module) =>
        $"learn/{module.Collection}.json?day={module.Number}&collection={module.Collection}";

    private static JsonObject Write(Module module, Module? next, string[] chords) => new()
    {
        ["title"] = module.Name, ["unit"] = module.Unit.Id, ["background_line"] = "collection",
        ["gradient_background"] = true,
        ["content_tracking"] = new JsonObject
        {
            ["scan_links"] = true, ["content_id"] = $"learn/{module.Collection}.json",
            ["collection"] = module.Collection, ["collection_popup"] = Popup(module, next, chords),
        },
        ["content"] = new JsonArray(
        [
            new JsonObject { ["type"] = "diploma_tracker", ["id"] = "unit", ["unit"] = module.Unit.Id },
            new JsonObject
            {
                ["type"] = "learn_unit_duration", ["id"] = "duration",
                ["text"] = $"{module.Lessons.Length} lessons · {module.Minutes} minutes",
            },
            .. module.Lessons.Select(lesson => new JsonObject
            {
                ["type"] = "learn_new", ["id"] = module.PlaceOf(lesson), ["data_link"] = module.AddressOf(lesson),
            }),
            new JsonObject
            {
                ["type"] = "list", ["id"] = "can", ["title"] = "Then you can",
                ["content"] = string.Join('\n', module.Abilities),
            },
            new JsonObject
            {
                ["type"] = "module_end", ["id"] = "end",
                ["title"] = next is null ? "The end of the path" : "Next: " + next.Name,
                ["subtitle"] =
                    next is null ? "And the beginning of many songs." : "It opens once all lessons are done.",
                ["buttonText"] = "See the whole path",
                ["link"] = WholePath,
            },
        ]),
    };

    /// <summary>
    /// The chords of the module itself are included, hence last + 1. A lesson adds the first chord
    /// that it teaches, or none.
    /// </summary>
    private static string[] ChordsUpTo(Module[] modules, int last) =>
        [.. modules.Take(last + 1).SelectMany(static module => module.Lessons)
            .Select(static lesson => lesson.TaughtChord).OfType<string>()];

    private static JsonObject Popup(Module module, Module? next, string[] chords)
    {
        JsonObject popup = new()
        {
            ["title"] = $"Module {module.Number} complete!", ["body"] = module.Praise,
            ["bullets"] = new JsonArray([.. module.Abilities.Select(static ability => (JsonNode)ability)]),
            ["diploma_id"] = module.Unit.Id, ["image_id"] = module.Icon, ["module_number"] = module.Number,
            ["use_daily_practice_button"] = module.Number >= FirstWithPractice,
            ["button_text"] = next is null ? "Back to the path" : $"On to Module {next.Number}",
            ["continue_link"] = next is null ? WholePath : AddressOf(next),
        };
        if (next is not null)
            popup["footer"] = "Next: " + next.Name;
        // The link to songs appears only if this module teaches a chord, but it then names all
        // chords up to here. This also means that chords is not empty below.
        if (Array.Exists(module.Lessons, static lesson => lesson.TaughtChord is not null))
        {
            popup["use_play_link"] = true;
            popup["tertiary_text"] = "Play a song with " + (chords is [var only] ? only : "your chords");
            // C and F#m give play/?m=minimized&chord=C&chord=F%23m&isChordExclusive=true. Without
            // the escape, the '#' would cut off the rest of the query as a fragment.
            popup["tertiary_link"] = "play/?m=minimized&"
                + string.Join('&', chords.Select(static chord => "chord=" + Uri.EscapeDataString(chord)))
                + "&isChordExclusive=true";
        }

        return popup;
    }
}
