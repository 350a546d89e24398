using Tirro.Model;
using Tirro.Shell;

namespace Tirro.DailyPractice;

/// <summary>Joins a day's practice that was done on two devices, one of them without a network. The profile has the
/// events of both, but the tasks of only one.</summary>
internal static class JoinedPractice
{
    /// <summary>Completes as many tasks as were done on both devices. Those of the other device may have been other
    /// ones, since they are chosen at random.</summary>
    public static PracticeSession Join(PracticeSession session, IEnumerable<ProgressionEvent> events)
    {
        if (session.Tasks is not { Count: > 0 } tasks || session.Completed)
            return session;
        var day = ActivityUrl.FormatDay(session.Timestamp);
        var taskPaths = tasks.Select(static task => PathOf(task.link)).ToHashSet();
        // The stored times are in UTC, which can be another day.
        var earliest = session.Timestamp.Date.AddDays(-1);
        var done = Progression.SetToLocalTime(events.Where(entry => entry.Timestamp > earliest && entry.streakItem))
            .Where(entry => ActivityUrl.Parse(entry.id).IsPracticeTask && entry.id.Contains(day)
                || IsSince(session, entry) && taskPaths.Contains(PathOf(entry.id)))
            .Select(static entry => PathOf(entry.id)).ToHashSet();
        var joined = tasks.ConvertAll(task => task.Completed || done.Contains(PathOf(task.link))
            ? task with { Completed = true } : task);
        for (var missing = done.Count - joined.Count(static task => task.Completed); missing > 0; missing--)
        {
            if (joined.FindIndex(static task => !task.Completed) is var next and >= 0)
                joined[next] = joined[next] with { Completed = true };
        }

        return joined.SequenceEqual(tasks) ? session
            : session with { Tasks = joined, Completed = joined.TrueForAll(static task => task.Completed) };
    }

    /// <summary>Returns the path of a song or an exercise, which is the same wherever it was opened.</summary>
    public static string PathOf(string url)
    {
        var activity = ActivityUrl.Parse(url);
        if (activity.IsLessonOfPath)
            url = ActivityEvents.Current.FindLesson(activity.LessonNumber, activity.Collection ?? "")["link"].AsText;
        return url.Split('?')[0].TrimEnd('/');
    }

    /// <summary>Whether an event was recorded after a session was created, and on the same day.</summary>
    private static bool IsSince(PracticeSession session, ProgressionEvent entry) =>
        entry.Timestamp >= session.Timestamp && entry.Timestamp.Date == session.Timestamp.Date;
}
