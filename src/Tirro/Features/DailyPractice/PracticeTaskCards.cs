using Tirro.Learning;
using Tirro.Model;

namespace Tirro.Rewards;

/// <summary>Creates the items of the daily tasks. Their links contain the task, so that it counts when it is
/// done.</summary>
internal static class PracticeTaskCards
{
    public static JsonNode CreateItems(PracticeSession session) => (session.Tasks ?? []).Select((task, i) =>
        JsonNode.Object(
            ("title", task.title), ("subtitle", task.subtitle), ("card_type", task.cardType),
            ("practice_session_index", i), ("link", BuildLink(session, i)))).ToJsonArray();

    /// <summary>The link of the first task that isn't done; null if all are.</summary>
    public static string? FindNext(PracticeSession session) =>
        session.Tasks?.FindIndex(static task => !task.Completed) is { } i and >= 0 ? BuildLink(session, i) : null;

    /// <summary>Adds the task and its day to a link. Its parameters keep their order, since groups of chords build on
    /// each other.</summary>
    private static string BuildLink(PracticeSession session, int index)
    {
        var link = session.Tasks?[index].link ?? "";
        return RouterSingleton.ReplaceUrlParameters(link,
        [
            .. RouterSingleton.GetUrlParameters(link), ("practice_session_task", $"{index}"),
            ("practice_session_day", ActivityAddress.FormatDay(session.Timestamp)),
        ]);
    }
}
