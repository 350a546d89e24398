using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>How well the learner has played a chord in the last weeks, in all songs.</summary>
/// <param name="Name">The name of the chord.</param>
/// <param name="Weeks">The current week comes last. Shares are from 0 to 1, and null in a week without the
/// chord.</param>
internal sealed record ChordResultDetail(string Name, params IReadOnlyList<(DateTime Monday, float? Share)> Weeks)
{
    private const int WeekCount = 5;

    /// <summary>Sums up the history of a chord by weeks.</summary>
    /// <param name="history">The results of all songs.</param>
    /// <param name="chord">The name of the chord.</param>
    /// <param name="now">In UTC, like the history.</param>
    /// <param name="zone">The learner's time zone, in which weeks begin.</param>
    public static ChordResultDetail Of(ChordHistoryData history, string chord, DateTime now, TimeZoneInfo zone)
    {
        // Filters once, since the history may cover years.
        List<ChordHistoryDatapoint> recent =
            [.. history.HistoryDatapoints.Where(played => (now - played.timeStamp).TotalDays < 7 * (WeekCount + 1))];
        List<(DateTime, float?)> weeks = [];
        for (var i = WeekCount - 1; i >= 0; i--)
        {
            var monday = MondayOf(ToLocal(now)).AddDays(-7 * i);
            var heard = 0;
            var due = 0;
            foreach (var played in recent.Where(played => MondayOf(ToLocal(played.timeStamp)) == monday))
            {
                if (Array.IndexOf(played.labels, chord) is >= 0 and var index)
                {
                    heard += played.repetitions[index];
                    due += played.totalChords[index];
                }
            }

            weeks.Add((monday, due > 0 ? (float)heard / due : null));
        }

        return new(chord, weeks);

        DateTime ToLocal(DateTime time) =>
            TimeZoneInfo.ConvertTimeFromUtc(DateTime.SpecifyKind(time, DateTimeKind.Utc), zone);
    }

    private static DateTime MondayOf(DateTime time) => time.Date.AddDays(-((int)time.DayOfWeek + 6) % 7);
}
