using Tirro.Model;

namespace Tirro.Shell;

/// <summary>An activity that the learner has just finished.</summary>
/// <param name="Url">The URL of the page that the learner has finished.</param>
/// <param name="Kind">What the learner did there. For a lesson of the path, the kind of the page that it leads
/// to.</param>
/// <param name="CardType">The type of the lesson's card, or "". For a video it says what the video teaches.</param>
/// <param name="IsRepeated">Whether it is a lesson of the path that had been finished before.</param>
public sealed record FinishedActivity(string Url, ActivityKind Kind, string CardType, bool IsRepeated)
{
    /// <summary>What the URL tells about the activity.</summary>
    public ActivityUrl ActivityUrl { get; } = ActivityUrl.Parse(Url);

    /// <param name="findLesson">Finds a lesson of the path by its number and its module.</param>
    public static FinishedActivity FromUrl(string url, Func<int, string, JsonNode> findLesson)
    {
        var activityUrl = ActivityUrl.Parse(url);
        if (!activityUrl.IsLessonOfPath)
            return new(url, activityUrl.Kind, "", IsRepeated: false);
        var lesson = activityUrl.LessonNumber;
        var module = activityUrl.Collection ?? "";
        var node = findLesson(lesson, module);
        return new(url, ActivityUrl.Parse(node["link"].AsText).Kind, GetCardType(node),
            CoreModelLocator.CoreModel.Value.ContentVisits.HasLessonCompleted(module, lesson));
    }

    private static string GetCardType(JsonNode lesson) => lesson["card_type"].AsText switch
    {
        "video" => lesson.Has("chords") ? "progression_chords" : lesson.Has("strum_patterns") ? "progression_skill"
            : "progression_routine",
        var card => card,
    };
}
