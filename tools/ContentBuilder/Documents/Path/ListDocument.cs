/*
 * Writes three pages: the chords of the standard path, those of the baritone path, and the
 * strumming patterns. WriteAll passes Write a function that finds the addresses in a unit, and
 * Items turns them into a header and entries. The addresses come from ActivityDocument, which
 * writes its nodes under the same ones, so both have to select lessons by the same rules.
 */
using System.Text.Json.Nodes;

namespace ContentBuilder.Documents;

/// <summary>Writes the lists of all chords and patterns that the path teaches, in which learners look them
/// up.</summary>
internal static class ListDocument
{
    private const string ChordsAbout =
        "Each chord has a short video. Come back whenever your fingers have forgotten one.";
    private const string BaritoneChordsAbout =
        "These chords have a short video. Come back whenever your fingers have forgotten one.";
    private const string PatternsAbout = "From the first four downs on. Begin slowly: the tempo comes by itself.";

    public static IEnumerable<(string Path, string Text)> WriteAll(LearningPath path)
    {
        var standard = path.Units.Where(static unit => !unit.IsBaritone).ToArray();
        var baritone = path.Units.Where(static unit => unit.IsBaritone);
        yield return Write("chords", "Chords", ChordsAbout, standard, Chords);
        yield return Write("chords_bar", "Chords", BaritoneChordsAbout, baritone, Chords);
        // Patterns count from lessons of any kind, and chords only from videos, just as
        // ActivityDocument adds their second URLs. Baritone units are left out here, since it adds
        // no pattern for them.
        yield return Write("strum_patterns", "Strumming", PatternsAbout, standard, static unit => Taught(unit)
            .Select(static lesson => lesson.TaughtPattern).OfType<string>().Select(ActivityDocument.AddressOfPattern));
    }

    /// <summary>
    /// OfType drops the null of a video that teaches no chord.
    /// </summary>
    private static IEnumerable<string> Chords(Unit unit) => Taught(unit)
        .Where(static lesson => lesson.Kind == LessonKind.Video).Select(static lesson => lesson.TaughtChord)
        .OfType<string>().Select(chord => ActivityDocument.AddressOfChord(unit, chord));

    private static IEnumerable<Lesson> Taught(Unit unit) => unit.Modules.SelectMany(static module => module.Lessons);

    private static (string Path, string Text) Write(
        string name, string title, string about, IEnumerable<Unit> units, Func<Unit, IEnumerable<string>> find) =>
        ($"pages/learn/{name}.json", new JsonObject
        {
            ["title"] = title, ["remove_soft_lock"] = true, ["gradient_background"] = true,
            ["content_tracking"] = new JsonObject { ["content_id"] = $"learn/{name}.json" },
            ["content"] = new JsonArray(
            [
                new JsonObject
                {
                    ["type"] = "learn_unit_info", ["id"] = "about", ["text"] = about,
                    ["background_color"] = "surface-white",
                },
                .. units.SelectMany(unit => Items(unit, [.. find(unit)])),
            ]),
        }.ToJsonString());

    /// <summary>
    /// A unit that teaches nothing for this list gets no header. The check also protects
    /// Modules[0], because a unit with an address has at least one module.
    /// </summary>
    private static IEnumerable<JsonNode> Items(Unit unit, string[] lessons)
    {
        if (lessons.Length > 0)
        {
            yield return new JsonObject
            {
                ["type"] = "learn_unit_header", ["id"] = "unit_" + unit.Id, ["content"] = unit.Name, ["unit"] = unit.Id,
                ["icon"] = unit.Modules[0].Icon,
            };
        }

        foreach (var lesson in lessons)
            yield return new JsonObject { ["type"] = "learn_new", ["id"] = lesson, ["data_link"] = lesson };
    }
}
