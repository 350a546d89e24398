using Tirro.Model;

namespace Tirro.DailyPractice;

/// <summary>A daily task, for the cards that list them.</summary>
/// <param name="PracticeSessionIndex">Its index in the day's session.</param>
[GenerateJson]
internal sealed partial record PracticeTaskItem(
    string Title = "", string Subtitle = "", string CardType = "", int PracticeSessionIndex = 0, string Link = "");

/// <summary>Creates the items of the daily tasks. Each link contains the index of its task and the day, by which
/// the task is found and marked as completed afterwards.</summary>
internal static class PracticeTaskCards
{
    public static IReadOnlyList<PracticeTaskItem> CreateItems(PracticeSession session) =>
    [
        .. (session.Tasks ?? []).Select((task, i) =>
            new PracticeTaskItem(task.title, task.subtitle, task.cardType, i, BuildLink(session, i))),
    ];

    /// <summary>The link of the first task that isn't done; null if all are.</summary>
    public static string? FindNextLink(PracticeSession session) =>
        session.Tasks?.FindIndex(static task => !task.Completed) is { } i and >= 0 ? BuildLink(session, i) : null;

    /// <summary>Adds the index of the task and the day to its link. The parameters keep their order, since each group
    /// of chords in them extends the one before.</summary>
    private static string BuildLink(PracticeSession session, int index)
    {
        var link = session.Tasks?[index].link ?? "";
        return RouterSingleton.ReplaceUrlParameters(link,
        [
            .. RouterSingleton.GetUrlParameters(link), (ActivityUrl.TaskParameter, $"{index}"),
            ("practice_session_day", ActivityUrl.FormatDay(session.Timestamp)),
        ]);
    }
}
