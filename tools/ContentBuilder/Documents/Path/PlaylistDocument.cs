using System.Text.Json.Nodes;

namespace ContentBuilder.Documents;

/// <summary>Writes the list of a module's videos, which the player goes through.</summary>
internal static class PlaylistDocument
{
    public static IEnumerable<(string Path, string Text)> WriteAll(LearningPath path) => path.Modules.Select(Write);

    public static string FileOf(Module module, Lesson lesson) => module.PlaceOf(lesson) + ".avi";

    private static (string Path, string Text) Write(Module module)
    {
        JsonArray videos =
        [
            .. module.Lessons.Where(static lesson => lesson.Kind == LessonKind.Video)
                .OrderBy(static lesson => lesson.Number).Select(lesson => new JsonObject
            {
                ["title"] = lesson.Title, ["video_url"] = "video/vimeo/" + FileOf(module, lesson),
                // As from the module's page, so that it counts as the same lesson.
                ["link"] = $"{ActivityDocument.VideoOf(module, lesson)}&lesson_number={lesson.Number}" +
                    $"&module_number={module.Number}&collection={module.Collection}",
            }),
        ];
        return ($"pages/video/lesson/{module.Collection}.json", new JsonObject { ["content"] = videos }.ToJsonString());
    }
}
