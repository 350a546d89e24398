using Tirro.Model;

namespace Tirro.Learning;

/// <summary>An activity that is over, and how things stood when it ended.</summary>
/// <param name="Url">Of the page that the learner has finished.</param>
/// <param name="Kind">What they did there. A lesson of the path leads to it.</param>
/// <param name="CardType">The lesson's, or "".</param>
/// <param name="IsRepeated">A lesson of the path that had been done before.</param>
public sealed record FinishedActivity(string Url, ActivityKind Kind, string CardType, bool IsRepeated)
{
    public ActivityAddress Address { get; } = ActivityAddress.Of(Url);

    /// <param name="lessonOf">Finds a lesson of the path by its number and its module.</param>
    public static FinishedActivity Of(string url, Func<int, string, JsonNode> lessonOf)
    {
        var address = ActivityAddress.Of(url);
        if (!address.IsLessonOfPath)
            return new(url, address.Kind, "", IsRepeated: false);
        var (lesson, module) = (address.LessonNumber, address.Collection ?? "");
        var node = lessonOf(lesson, module);
        return new(url, ActivityAddress.Of(node["link"].AsText).Kind, node["card_type"].AsText,
            CoreModelLocator.CoreModel.Value.ContentVisits.HasLessonCompleted(module, lesson));
    }
}
