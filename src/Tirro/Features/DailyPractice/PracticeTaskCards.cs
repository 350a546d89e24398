using Tirro.Learning;
using Tirro.Model;

namespace Tirro.Rewards;

/// <summary>The tasks of a day's practice as pages have them. Each is opened as one, so that it counts once it is
/// done.</summary>
internal static class PracticeTaskCards
{
    public static JsonNode Items(PracticeSession session) => (session.Tasks ?? []).Select((task, i) =>
        JsonNode.Object(
            ("title", task.title), ("subtitle", task.subtitle), ("card_type", task.cardType),
            ("practice_session_index", i), ("link", LinkOf(session, i)))).ToJsonArray();

    /// <summary>None once all are done.</summary>
    public static string? FindNext(PracticeSession session) =>
        session.Tasks?.FindIndex(static task => !task.Completed) is { } i and >= 0 ? LinkOf(session, i) : null;

    /// <summary>Groups of chords keep their order: the new chord alone comes before its changes.</summary>
    private static string LinkOf(PracticeSession session, int index)
    {
        var link = session.Tasks?[index].link ?? "";
        return RouterSingleton.ReplaceUrlParameters(link,
        [
            .. RouterSingleton.GetUrlParameters(link), ("practice_session_task", $"{index}"),
            ("practice_session_day", ActivityAddress.NameOf(session.Timestamp)),
        ]);
    }
}
